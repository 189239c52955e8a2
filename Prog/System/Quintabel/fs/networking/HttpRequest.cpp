/*
 * Runs one request on a link and waits for its answer. The calling thread sends the text and
 * sleeps on _changed, while the link's callbacks feed the head parser, fill the body and signal
 * each change under _lock. Afterwards the link is kept only if the server will go on and the
 * answer has arrived to its last byte, because the next exchange would take the rest for its own
 * head.
 */
#include "fs/networking/HttpRequest.h"

#include "ovs/Log.h"
#include "str/CString.h"

namespace fs::async::networking {

using HeadState = net::http::ResponseHead::State;

// An object serves one call: the head and the counters are not reset.
bool HttpRequest::execute(std::string_view text, std::span<uint8_t> body, bool needsRange) {
    _body = body;
    if (!_link->addProcessor(this)) {
        return false;
    }
    if (!_link->isOpen()) {
        onLinkDisconnected(_link); // It ended before we listened.
    }
    _link->send(cstl::asBytes(text));
    bool const succeeded = _awaitAnswer(needsRange);
    _link->removeProcessor(this);
    _closeLinkUnlessReusable();
    return succeeded;
}

bool HttpRequest::_awaitAnswer(bool needsRange) {
    thread::ScopedLock const guard(_lock);
    _changed.wait(_lock, [this] { return _head.state() != HeadState::Incomplete || _linkLost; });
    if (_head.state() != HeadState::Complete) {
        OVS_LOG_WARNING(httpLogChannel) << "failed to get http headers";
        return false;
    }
    if (!_head.isOk() || (needsRange && _head.statusCode() != "206")) {
        OVS_LOG_WARNING(httpLogChannel) << "server returned non-ok result: " << _head.statusLine();
        return false;
    }
    if (_body.empty()) {
        return true;
    }

    // A body that is too short would be awaited for ever, and an encoded one is not the file's bytes.
    bool const isUsable = (!_head.find("Content-Length") || _head.contentLength() >= _body.size()) &&
                          !_head.find("Transfer-Encoding");
    // A lost link ends the wait, but the exchange still succeeds if the body was full by then.
    _changed.wait(_lock, [&] { return !isUsable || _bodyBytes >= _body.size() || _linkLost; });
    if (!isUsable || _bodyBytes < _body.size()) {
        OVS_LOG_WARNING(httpLogChannel) << "failed to get data";
        return false;
    }
    return true;
}

bool HttpRequest::_hasServerFinished() const {
    std::string_view const connection = _head.find("Connection").value_or("");
    // Before HTTP/1.1 a connection served one request, unless both sides knew better.
    return _head.statusLine().starts_with("HTTP/1.0") ? !str::equalsI(connection, "keep-alive")
                                                      : str::equalsI(connection, "close");
}

// With a body of 1024 bytes, a Content-Length of 1024 and as many bytes received keep the link; a
// Content-Length of 4096 closes it, as does a missing one. An exchange without a body must have
// brought no body bytes at all.
void HttpRequest::_closeLinkUnlessReusable() {
    bool const hasHead = _head.state() == HeadState::Complete;
    if (hasHead && _hasServerFinished()) {
        OVS_LOG_REPORT(httpLogChannel) << "closing tcp stream due server's wish";
        _link->disconnect();
    } else if (!hasHead || (_body.empty() ? _bodyBytes != 0 : _head.contentLength() != _bodyBytes)) {
        _link->disconnect(); // What is left of this answer would pass for the next one.
    }
}

void HttpRequest::onIncomingPackets(net::core::LinkPtr const&, cstl::Bytes bytes) {
    thread::ScopedLock const guard(_lock);
    _hasHeardNothing = false;
    bytes = _head.consume(bytes);
    // Bytes beyond the room are not stored but still counted below, so that the count can be
    // compared with Content-Length.
    if (!bytes.empty() && _bodyBytes < _body.size()) {
        std::span<uint8_t> const room = _body.subspan(static_cast<size_t>(_bodyBytes));
        std::memcpy(room.data(), bytes.data(), std::min(room.size(), bytes.size()));
    }
    _bodyBytes += bytes.size();
    _changed.signal();
}

void HttpRequest::onLinkDisconnected(net::core::LinkPtr const&) {
    thread::ScopedLock const guard(_lock);
    _linkLost = true;
    _changed.signal();
}

} // namespace fs::async::networking
