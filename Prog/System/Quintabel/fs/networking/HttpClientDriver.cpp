/*
 * Turns file opens and reads into HEAD and GET requests. The constructor checks the texts, creates
 * the transport and the worker, and then tries to load a listing through the same exchange path
 * that ordinary files use. With a listing, opens are answered from it without the network; without
 * one, each open asks the server. Requests go through _exchange, which takes a kept link from
 * _obtainLink and runs one HttpRequest on it.
 */
#include "fs/networking/HttpClientDriver.h"

#include "net/core/drivers/PosixTcp.h"
#include "ovs/Log.h"
#include "str/CString.h"
#include "thread/Clock.h"

namespace fs::async::networking {
namespace {

constexpr uint32_t transportLinkCount = 3;
constexpr uint16_t defaultPort = 80;
constexpr uint32_t socketBufferSize = 524288;

/// A listing's node is its name, size, child count and children.
constexpr NameTree::Layout listingLayout{16, 8};
constexpr uint32_t nodeSizeOffset = 4;
/// Far above any real listing; keeps a wrong size from exhausting the memory.
constexpr uint32_t maxListingSize = 64 << 20;

/// Such a byte would end the request's path, or the whole line.
bool isBlankOrControl(char character) {
    return character <= ' ' || character == '\x7F';
}

class HttpClientFile final : public File {
public:
    HttpClientFile(Driver* driver, char const* path, std::string url, uint32_t size)
        : File(driver, path), url(std::move(url)), _size(size) {}

    uint32_t getSize() const override { return _size; }

    std::string const url;

private:
    uint32_t const _size;
};

} // namespace

HttpClientDriver::HttpClientDriver(uint32_t slotCount, char const* networkAddress, char const* hostName,
                                   char const* documentsRoot, uint32_t nameMode)
    : ServerDriver(slotCount, httpLogChannel),
      _networkAddress(networkAddress),
      _hostName(hostName ? hostName : "localhost"),
      _documentsRoot(documentsRoot ? documentsRoot : "") {
    OVS_LOG_REPORT(httpLogChannel) << "creating driver with networkAddress=[" << _networkAddress
                                   << "] hostName=[" << _hostName << "] documentsRoot=[" << _documentsRoot
                                   << "]";
    if (!_start()) {
        return;
    }
    OVS_LOG_REPORT(httpLogChannel) << "obtaining directory information cache for [" << _documentsRoot << "]";
    _fetchListing(nameMode == MatchCase);
    if (_listing) {
        OVS_LOG_REPORT(httpLogChannel) << "directory information cache get - ok";
    } else {
        OVS_LOG_WARNING(httpLogChannel) << "directory information cache get - failed";
    }
}

bool HttpClientDriver::_start() {
    // The host name goes into the request unescaped, so a blank or line end in it would break the
    // header; the root is escaped by _makeUrl instead. The length limit keeps read's fixed buffer
    // large enough.
    if (std::max({_networkAddress.size(), _hostName.size(), _documentsRoot.size()}) >= textCapacity ||
        std::ranges::any_of(_hostName, isBlankOrControl)) {
        OVS_LOG_ERROR(httpLogChannel) << "unusable networkAddress, hostName or documentsRoot";
        return false;
    }
    _transport = net::core::drivers::createPosixTcpClient(
        true, transportLinkCount, defaultPort, socketBufferSize, true, net::core::getDefaultPool());
    if (!_transport || !startWorker()) {
        OVS_LOG_ERROR(httpLogChannel) << "failed to create TCP client driver";
        // Without a transport _obtainLink gives no link, so opens fail instead of leading to reads
        // that no worker would serve.
        _transport = nullptr;
        return false;
    }
    return true;
}

// Needs the worker to be running, because read serves the readSync below. Any failure leaves
// _listing empty, and openFile then asks the server each time.
void HttpClientDriver::_fetchListing(bool matchCase) {
    std::unique_ptr<File> const file(_openByAsking("/cgi-bin/", ("dir_cache.cgi?" + _documentsRoot).c_str()));
    if (!file || file->getSize() == 0 || file->getSize() > maxListingSize) {
        return;
    }
    std::vector<std::byte> block(file->getSize());
    if (file->readSync(0, file->getSize(), block.data())) {
        _listing = NameTree::load(std::move(block), listingLayout, matchCase);
    }
}

File* HttpClientDriver::openFile(char const* path) {
    return _listing ? _openFromListing(skipLeadingSeparator(path)) : _openByAsking(_documentsRoot, path);
}

File* HttpClientDriver::_openByAsking(std::string_view root, char const* path) {
    auto const url = _makeUrl(root, path);
    if (!url) {
        return nullptr;
    }
    std::string const text = "HEAD " + *url + " HTTP/1.1\r\nHost: " + _hostName + "\r\n\r\n";
    std::optional<HttpRequest> exchange;
    // The empty body makes the exchange end with the head, since a HEAD answer carries no body.
    if (!_exchange(OpenLink, exchange, text, {})) {
        return nullptr;
    }
    std::optional<uint32_t> const size = exchange->head().contentLength();
    if (!size) {
        OVS_LOG_ERROR(httpLogChannel) << "server responded without Content-Length field to request=" << text;
        return nullptr;
    }
    return new HttpClientFile(this, path, *url, *size);
}

File* HttpClientDriver::_openFromListing(char const* path) {
    NameTree::Node const* const node = _listing->find(_listing->root(), path);
    auto const url = _makeUrl(_documentsRoot, path);
    if (!node || !url || node->field(nodeSizeOffset) == folderSize) {
        return nullptr;
    }
    return new HttpClientFile(this, path, *url, node->field(nodeSizeOffset));
}

bool HttpClientDriver::read(Request const& request) {
    auto const& file = static_cast<HttpClientFile const&>(*request.getFile());
    uint32_t const offset = request.getOffset();
    char range[64] = "";
    // A read of the whole file needs no range. Otherwise both ends are inclusive: offset 4096 and
    // size 1024 give bytes=4096-5119.
    if (request.getSize() != file.getSize()) {
        str::snprintf(range, sizeof(range), "Range: bytes=%u-%u\r\n", offset, offset + request.getSize() - 1);
    }
    // Holds a URL and a host name, each shorter than textCapacity, and the range; the second
    // sizeof(range) leaves room for the fixed words.
    char text[2 * textCapacity + 2 * sizeof(range)];
    str::snprintf(text, sizeof(text), "GET %s HTTP/1.1\r\nHost: %s\r\n%s\r\n", file.url.c_str(),
                  _hostName.c_str(), range);
    std::optional<HttpRequest> exchange;
    // A server that ignores the range answers with the file from its start. At offset 0 those are
    // the wanted bytes; at any other offset only a partial answer will do.
    return _exchange(ReadLink, exchange, text, {request.getDestination(), request.getSize()}, offset != 0);
}

bool HttpClientDriver::_exchange(LinkIndex index, std::optional<HttpRequest>& exchange, std::string_view text,
                                 std::span<uint8_t> body, bool needsRange) {
    while (net::core::LinkPtr const link = _obtainLink(index)) {
        // Each attempt gets a fresh HttpRequest, so nothing of a failed answer remains.
        if (exchange.emplace(link).execute(text, body, needsRange)) {
            return true;
        }
        // Only a link that was used before and ended without a byte is worth another try: the
        // server may have dropped it while it was idle. A failure on a new link, or after an
        // answer has begun, is reported at once.
        bool const isNewLink = _links[index].uses == 1;
        if (isNewLink || !exchange->hasHeardNothing()) {
            return false;
        }
    }
    return false;
}

net::core::LinkPtr HttpClientDriver::_obtainLink(LinkIndex index) {
    KeptLink& kept = _links[index];
    // Without a transport kept.link is null, and _exchange gives up.
    if (!_transport || (kept.link && kept.link->isOpen())) {
        ++kept.uses;
        return kept.link;
    }
    uint64_t const startTime = timer::getMilliseconds();
    kept.link = nullptr; // The transport needs the place.
    kept.link = connect(_networkAddress.c_str());
    OVS_LOG_REPORT(httpLogChannel) << "connecting {" << index << "} to http server: [" << _networkAddress
                                   << "] prevLinkReuse=" << kept.uses
                                   << " in time=" << timer::getMilliseconds() - startTime;
    if (!kept.link) {
        OVS_LOG_WARNING(httpLogChannel) << "failed to obtain connection with the server";
    }
    // Set even after a failed connect; the next call finds no link and tries again.
    kept.uses = 1;
    return kept.link;
}

std::optional<std::string> HttpClientDriver::_makeUrl(std::string_view root, std::string_view path) {
    std::string const plain = std::string(root).append(path);
    std::string url;
    for (char const character : plain) {
        // Room for a percent sign, two digits and the terminator. A space becomes %20, so "a b"
        // turns into "a%20b" and counts as five characters towards the limit.
        char escaped[sizeof("%XX")];
        str::snprintf(escaped, sizeof(escaped), isBlankOrControl(character) ? "%%%02X" : "%c", character);
        url += escaped;
    }
    return url.size() < textCapacity ? std::optional(url) : std::nullopt;
}

void createHttpClientDriver(DriverPtr& out, uint32_t slotCount, char const* networkAddress,
                            char const* hostName, char const* documentsRoot, uint32_t nameMode) {
    out = cstl::makeRef<HttpClientDriver>(slotCount, networkAddress, hostName, documentsRoot, nameMode);
}

} // namespace fs::async::networking
