#include "engine/net/http.h"

#include "engine/core/text.h"
#include "engine/net/network.h"
#include "engine/net/transfers.h"

#include <arpa/inet.h>
#include <curl/curl.h>

struct HttpRequest::Transfer {
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    size_t maxBytes = 0;
    bool isDone = false;
    std::string body, error;

    ~Transfer();
};

namespace {
int open = 0;

void Finish(HttpRequest::Transfer& transfer, std::string error) {
    transfer.isDone = true;
    transfer.error = std::move(error);
    if (!transfer.error.empty()) transfer.body.clear();
    if (!transfer.handle) return;
    curl_multi_remove_handle(Http::Transfers(), transfer.handle);
    curl_easy_cleanup(transfer.handle);
    curl_slist_free_all(transfer.headers);
    transfer.handle = nullptr;
    --open;
}

size_t Receive(const char* data, size_t, size_t size, void* user) {
    auto& transfer = *static_cast<HttpRequest::Transfer*>(user);
    if (transfer.body.size() + size > transfer.maxBytes) {
        transfer.error = "the answer is too long";
        return 0; // ends the transfer
    }
    transfer.body.append(data, size);
    return size;
}

struct Address {
    std::string scheme, host;
};

Address ReadAddress(const std::string& url) {
    Address address;
    CURLU* parts = curl_url();
    if (curl_url_set(parts, CURLUPART_URL, url.c_str(), 0) == CURLUE_OK)
        for (const auto& [part, text] : {std::pair(CURLUPART_SCHEME, &address.scheme), std::pair(CURLUPART_HOST, &address.host)}) {
            char* value = nullptr;
            if (curl_url_get(parts, part, &value, 0) == CURLUE_OK) *text = value;
            curl_free(value);
        }
    curl_url_cleanup(parts);
    return address;
}

bool IsThisMachine(const std::string& host) {
    in_addr number{};
    return host == "localhost" || host == "[::1]" || (inet_pton(AF_INET, host.c_str(), &number) == 1 && ntohl(number.s_addr) >> 24 == 127);
}
}

HttpRequest::Transfer::~Transfer() {
    if (!isDone) Finish(*this, "abandoned");
}

HttpRequest::HttpRequest(std::unique_ptr<Transfer> transfer) : _transfer(std::move(transfer)) {}
HttpRequest::~HttpRequest() = default;
bool HttpRequest::IsDone() const { return _transfer->isDone; }
bool HttpRequest::IsOk() const { return _transfer->isDone && _transfer->error.empty(); }
const std::string& HttpRequest::Body() const { return _transfer->body; }
const std::string& HttpRequest::Error() const { return _transfer->error; }

namespace Http {
void* Transfers() {
    static CURLM* transfers = [] {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        return curl_multi_init();
    }();
    return transfers;
}

bool Advance() {
    if (open == 0) return false;
    int running = 0, left = 0;
    curl_multi_perform(Transfers(), &running);
    while (const CURLMsg* message = curl_multi_info_read(Transfers(), &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        HttpRequest::Transfer* transfer = nullptr;
        long status = 0;
        const CURLcode result = message->data.result;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
        if (!transfer->error.empty()) Finish(*transfer, transfer->error);
        else if (result != CURLE_OK) Finish(*transfer, curl_easy_strerror(result));
        else Finish(*transfer, status >= 200 && status < 300 ? "" : Format("the server answered with status {}", status));
    }
    return open > 0;
}

std::shared_ptr<HttpRequest> Get(const std::string& url, const Options& options) {
    auto made = std::make_unique<HttpRequest::Transfer>();
    HttpRequest::Transfer& transfer = *made;
    const auto request = std::make_shared<HttpRequest>(std::move(made));
    const Address address = ReadAddress(url);
    const bool isNear = IsThisMachine(address.host);
    if (address.scheme != "https" && !(address.scheme == "http" && (isNear || options.allowsPlainHttp))) {
        Finish(transfer, Format("\"{}\" is no address that may be asked", url));
        return request;
    }
    Network::AdvanceEveryFrame();
    transfer.handle = curl_easy_init();
    transfer.maxBytes = options.maxBytes;
    for (const std::string& header : options.headers) transfer.headers = curl_slist_append(transfer.headers, header.c_str());
    CURL* handle = transfer.handle;
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(options.timeout * 1000));
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // otherwise canceling would wait for a name server that doesn't answer
    if (isNear) curl_easy_setopt(handle, CURLOPT_NOPROXY, "*");
    curl_multi_add_handle(Transfers(), handle);
    ++open;
    return request;
}
}
