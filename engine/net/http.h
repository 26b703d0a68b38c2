#pragma once

#include <memory>
#include <string>
#include <vector>

/// An HTTP request in progress. Advances once per frame; destroying it cancels the transfer.
class HttpRequest {
public:
    struct Transfer;

    explicit HttpRequest(std::unique_ptr<Transfer> transfer);
    ~HttpRequest();

    bool IsDone() const;
    /// True when the request is done and the server sent the document.
    bool IsOk() const;
    const std::string& Body() const;
    /// Error message; empty when there is none.
    const std::string& Error() const;

private:
    std::unique_ptr<Transfer> _transfer;
};

/// Downloads documents over HTTPS, with certificates checked. Plain HTTP is only allowed to this computer, or with `allowsPlainHttp`.
namespace Http {
struct Options {
    std::vector<std::string> headers; ///< "Name: value"
    size_t maxBytes = 4 << 20;        ///< a longer body is an error
    float timeout = 60;               ///< real seconds
    bool allowsPlainHttp = false;     ///< plain HTTP to any computer, for callers that only read a number from the response
};

std::shared_ptr<HttpRequest> Get(const std::string& url, const Options& options = {});
}
