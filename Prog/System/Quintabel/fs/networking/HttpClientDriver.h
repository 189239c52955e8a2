#pragma once

#include "fs/networking/HttpRequest.h"
#include "fs/networking/ServerDriver.h"

#include <string>

namespace fs::async::networking {

/// Serves files from an HTTP server. An open asks the server for the file's size, unless the server gave a
/// listing when the driver was made; a read is a GET with a byte range.
class HttpClientDriver final : public ServerDriver {
public:
    /// `networkAddress` is "host" or "host:port". `hostName` and `documentsRoot` may be null; the root is put
    /// directly before each path. Blocks while it asks for the listing, for which the mount table must exist.
    HttpClientDriver(uint32_t slotCount, char const* networkAddress, char const* hostName,
                     char const* documentsRoot, uint32_t nameMode);
    ~HttpClientDriver() override { stopWorker(); }

private:
    /// Opens and reads each have a link, so that neither waits for the other.
    enum LinkIndex { OpenLink, ReadLink };

    struct KeptLink {
        net::core::LinkPtr link;
        uint32_t uses = 0;
    };

    File* openFile(char const* path) override;
    bool read(Request const& request) override;

    bool _start();
    void _fetchListing(bool matchCase);
    File* _openByAsking(std::string_view root, char const* path);
    File* _openFromListing(char const* path);
    net::core::LinkPtr _obtainLink(LinkIndex index);

    /// Sends `text` on the kept link, and again on a new one if the server has meanwhile ended that one. True
    /// once `body` is full; `exchange` is then the successful one.
    bool _exchange(LinkIndex index, std::optional<HttpRequest>& exchange, std::string_view text,
                   std::span<uint8_t> body, bool needsRange = false);

    /// The path of a request line; nothing when it is too long.
    static std::optional<std::string> _makeUrl(std::string_view root, std::string_view path);

    std::string const _networkAddress;
    std::string const _hostName;
    std::string const _documentsRoot;
    KeptLink _links[2];
    std::optional<NameTree> _listing;
};

/// `out` receives a driver even when the server cannot be reached.
void createHttpClientDriver(DriverPtr& out, uint32_t slotCount, char const* networkAddress,
                            char const* hostName, char const* documentsRoot, uint32_t nameMode);

} // namespace fs::async::networking
