#pragma once

#include "net/core/Link.h"
#include "net/http/ResponseHead.h"
#include "thread/Condition.h"

namespace fs::async::networking {

inline constexpr char httpLogChannel[] = "fs::async::networking::HttpClient";

/// One HTTP exchange on a kept-alive link. It leaves the link open only when the next exchange can use it.
class HttpRequest final : private net::core::IncomingPacketsProcessor {
public:
    explicit HttpRequest(net::core::LinkPtr link) : _link(std::move(link)) {}

    /// Sends `text` and blocks until `body` is full; it is empty for a HEAD request. With `needsRange` an
    /// answer that starts at the beginning of the file will not do. Failures are logged.
    bool execute(std::string_view text, std::span<uint8_t> body, bool needsRange = false);

    /// After a successful exchange.
    net::http::ResponseHead const& head() const { return _head; }

    /// After a failed one: whether the server ended the link without a word.
    bool hasHeardNothing() const { return _hasHeardNothing; }

private:
    static constexpr size_t maxHeadSize = 2047;

    void onIncomingPackets(net::core::LinkPtr const& link, cstl::Bytes bytes) override;
    void onLinkDisconnected(net::core::LinkPtr const& link) override;

    bool _awaitAnswer(bool needsRange);
    void _closeLinkUnlessReusable();
    bool _hasServerFinished() const;

    net::core::LinkPtr const _link;
    std::span<uint8_t> _body;

    /// Guards what follows, which the transport's thread fills in.
    thread::CriticalSection _lock;
    thread::Condition _changed;
    char _headBuffer[maxHeadSize];
    net::http::ResponseHead _head{_headBuffer};
    /// Also those that `_body` had no room for.
    uint64_t _bodyBytes = 0;
    bool _hasHeardNothing = true;
    bool _linkLost = false;
};

} // namespace fs::async::networking
