#pragma once

#include <memory>
#include <string>
#include <vector>

/// A document on its way. It moves on once a frame; dropping it abandons it.
class HttpRequest {
public:
    struct Transfer;

    explicit HttpRequest(std::unique_ptr<Transfer> transfer);
    ~HttpRequest();

    bool IsDone() const;
    /// Done, and the server sent what was asked for.
    bool IsOk() const;
    const std::string& Body() const;
    /// What went wrong; empty when nothing did.
    const std::string& Error() const;

private:
    std::unique_ptr<Transfer> _transfer;
};

/// Documents from servers: over https, with its certificates checked. Plain http is allowed to this machine alone.
namespace Http {
struct Options {
    std::vector<std::string> headers; ///< "Name: value"
    size_t maxBytes = 4 << 20;        ///< a longer body is an error
    float timeout = 60;               ///< real seconds
    bool onlyANumber = false;         ///< nothing but a number is read of the answer, so plain http will do
};

std::shared_ptr<HttpRequest> Get(const std::string& url, const Options& options = {});
}
