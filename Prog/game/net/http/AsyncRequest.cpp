/*
 * Builds a POST once and makes attempts to send it, each over a new link. `send` connects, clears
 * the last attempt in `_begin`, writes the text and blocks in `_awaitOutcome`. Meanwhile the
 * link's callbacks read the head, gather the body and settle the outcome through `_finish`, which
 * wakes the sender; `_lock` guards what they share. `isDue`, `turn` and `holdsBack` serve the
 * queue in choosing what goes next.
 */
#include "game/net/http/AsyncRequest.h"

#include "ovs/Log.h"
#include "thread/Clock.h"

#include <algorithm>

namespace net::http {

using HeadState = ResponseHead::State;

AsyncRequest::AsyncRequest(Endpoint endpoint, cstl::Bytes body) : _endpoint(std::move(endpoint)) {
    _text = "POST /" + _endpoint.path() + " HTTP/1.0\r\nHost: " + _endpoint.address() +
            "\r\nContent-Type: application/x-data\r\nContent-Length: " + std::to_string(body.size()) +
            "\r\n\r\n";
    _text += cstl::asText(body);
}

cstl::Bytes AsyncRequest::body() const {
    // The buffer can be larger than what has arrived, so `_received` sets the length.
    return _answer.span().first(_outcome == Outcome::Answered ? _received : 0);
}

bool AsyncRequest::isDue() const {
    constexpr int64_t pause = pauseMs * 1000;
    return !_isSlow || timer::getMicroseconds() - _lastAttemptEnd >= pause;
}

int64_t AsyncRequest::turn() const {
    constexpr int64_t courtesy = 5'000'000;
    // A slow request lines up as if added five seconds after its last attempt. If that ended at 10
    // s, a request added at 12 s goes first, and one added at 16 s goes later.
    return _isSlow ? _lastAttemptEnd + courtesy : _addTime;
}

bool AsyncRequest::holdsBack(AsyncRequest const& next) const {
    constexpr uint32_t patience = 3;
    constexpr int64_t rest = 2'000'000;
    bool const isNew = next._addTime > next._lastAttemptEnd;
    int64_t const readyTime = isNew ? next._addTime : next._lastAttemptEnd + rest;
    // Some time after the attempt, the server may be back and take this one.
    bool const isJustDropped = _hasReachedServer && !isDue() && _lastAttemptEnd >= readyTime;
    // After three drops this request lets `next` pass during its own pause. Say it was dropped at
    // 10 s: a request added at 9 s may go until 10.25 s. If that one fails at 10.2 s, it gets past
    // again only after this one has been dropped at 12.2 s or later.
    return !next._passesOthers && (_dropCount < patience || !isJustDropped);
}

void AsyncRequest::send(core::Driver& driver, std::atomic<bool> const& isHurried) {
    _logRounds.next();
    ovs::LogMute const mute(_logRounds, _isSlow);
    driver.asStringAddressableDriver()->setQuiet(_isSlow);
    core::LinkPtr const link = driver.asStringAddressableDriver()->connect(_endpoint.address().c_str());
    _hasReachedServer = _begin(link);
    if (_hasReachedServer) {
        _exchange(link, isHurried);
    }
    if (_outcome == Outcome::Failed) {
        _dropCount += _hasReachedServer ? 1 : 0;
        // Only `Failed` may be repeated, so this keeps a slow request from holding up a queue that
        // is to run empty.
        _outcome = _isSlow && isHurried ? Outcome::GivenUp : Outcome::Failed;
    }
    _lastAttemptEnd = timer::getMicroseconds();
}

bool AsyncRequest::_begin(core::LinkPtr const& link) {
    thread::ScopedLock const lock(_lock);
    // The check and the storing of `_link` share one lock, so an `abort` is either seen here or
    // finds the link to disconnect.
    if (!link || !link->isOpen() || _isAborted) {
        OVS_LOG_REPORT(requestLogChannel)
            << (link ? "Failed to connect to " : "Failed to create link to ") << _endpoint.address();
        _outcome = Outcome::Failed;
        return false;
    }
    _outcome = Outcome::None;
    _head = ResponseHead(_headBuffer);
    _announcedSize.reset();
    _answer = {};
    _received = 0;
    _silentMs = 0;
    _link = link;
    return true;
}

void AsyncRequest::_exchange(core::LinkPtr const& link, std::atomic<bool> const& isHurried) {
    link->addProcessor(this);
    if (!link->isOpen()) {
        onLinkDisconnected(link); // It may have ended before we listened.
    }
    link->send(cstl::asBytes(_text));
    _awaitOutcome(isHurried);
    link->removeProcessor(this);
    link->disconnect();
}

void AsyncRequest::_awaitOutcome(std::atomic<bool> const& isHurried) {
    constexpr uint32_t stepMs = 100;
    constexpr uint32_t silenceLimitMs = 5000;
    thread::ScopedLock const lock(_lock);
    while (!_finished.waitFor(_lock, stepMs, [this] { return _outcome != Outcome::None; })) {
        // Silence is counted even without hurry. If the queue becomes hurried after 60 silent
        // steps, the next one gives up at once; without hurry there is no time limit.
        _silentMs += stepMs;
        if (isHurried && _silentMs >= silenceLimitMs) {
            _finish(Outcome::GivenUp);
        }
    }
    _link.reset();
}

void AsyncRequest::abort() {
    core::LinkPtr link;
    {
        thread::ScopedLock const lock(_lock);
        _isAborted = true;
        _finish(Outcome::Failed);
        // Copied so that `disconnect` runs without the lock, which `onLinkDisconnected` takes too.
        link = _link;
    }
    // This also frees a worker that is stuck writing to a server which doesn't read.
    if (link) {
        link->disconnect();
    }
}

void AsyncRequest::onIncomingPackets(core::LinkPtr const&, cstl::Bytes bytes) {
    thread::ScopedLock const lock(_lock);
    if (_outcome != Outcome::None) {
        return;
    }
    ovs::LogMute const mute(_logRounds, _isSlow);
    _silentMs = 0;
    if (!_takeHead(bytes) || !_takeBody(bytes)) {
        _finish(Outcome::Failed);
    } else if (_announcedSize == _received) {
        _finish(Outcome::Answered);
    }
}

void AsyncRequest::onLinkDisconnected(core::LinkPtr const& link) {
    thread::ScopedLock const lock(_lock);
    // With 100 bytes announced and 60 received, the end of the link is a failure. Without an
    // announced size it completes the body, unless the link was reset.
    bool const endsTheBody =
        _head.state() == HeadState::Complete && !_announcedSize && link->state() != core::LinkState::Reset;
    _finish(endsTheBody ? Outcome::Answered : Outcome::Failed);
}

bool AsyncRequest::_takeHead(cstl::Bytes& bytes) {
    if (_head.state() == HeadState::Complete) {
        return true;
    }
    bytes = _head.consume(bytes);
    return _head.state() == HeadState::Incomplete || _acceptHead();
}

bool AsyncRequest::_acceptHead() {
    if (_head.state() == HeadState::Complete && !_head.isOk()) {
        OVS_LOG_WARNING(requestLogChannel) << "server returned non-ok result: " << _head.statusLine();
        return false;
    }
    // An encoded body is not the file's or the answer's bytes.
    if (_head.state() != HeadState::Complete || !_head.isWellFormed() || _head.isEncoded()) {
        OVS_LOG_WARNING(requestLogChannel) << "unreadable answer from " << _endpoint.address();
        return false;
    }
    _announcedSize = _head.contentLength();
    // An announced size above `maxBodySize` fails here, before any of the body is stored.
    return _reserve(_announcedSize.value_or(maxHeadSize));
}

bool AsyncRequest::_takeBody(cstl::Bytes bytes) {
    if (_announcedSize) {
        // Bytes beyond the announced size are cut off, so `_received` never exceeds it and the
        // subtraction can't wrap.
        bytes = bytes.first(std::min(bytes.size(), *_announcedSize - _received));
    }
    size_t const needed = _received + bytes.size();
    // Doubling keeps copies rare: a full buffer of 10240 that needs 11240 grows to 20480. The cap
    // applies to the doubling alone; `_reserve` refuses a need above it.
    if (needed > _answer.size() && !_reserve(std::max(needed, std::min(2 * _answer.size(), maxBodySize)))) {
        return false;
    }
    std::ranges::copy(bytes, _answer.begin() + _received);
    _received = needed;
    return true;
}

bool AsyncRequest::_reserve(size_t capacity) {
    mem::PoolArray<std::byte> larger;
    if (capacity <= maxBodySize) {
        larger = {mem::defaultPool(), capacity};
    }
    // A capacity over the limit leaves `larger` empty, so it ends here as well.
    if (larger.size() != capacity) {
        OVS_LOG_WARNING(requestLogChannel) << "no room for an answer of " << capacity << " bytes";
        return false;
    }
    std::copy_n(_answer.begin(), _received, larger.begin());
    _answer = std::move(larger);
    return true;
}

void AsyncRequest::_finish(Outcome outcome) {
    // Each caller holds `_lock`.
    if (_outcome == Outcome::None) {
        _outcome = outcome;
        _finished.signal();
    }
}

} // namespace net::http
