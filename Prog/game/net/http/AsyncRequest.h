#pragma once

#include "game/net/http/Endpoint.h"
#include "mem/PoolArray.h"
#include "net/core/Driver.h"
#include "net/http/ResponseHead.h"
#include "ovs/LogMute.h"
#include "thread/Condition.h"

namespace net::http {

inline constexpr char const* requestLogChannel = "HttpRequest";

/// One HTTP/1.0 POST, on a connection of its own, and its answer. It can be sent again after a failure. Its
/// owner leaves it alone while the send queue has it.
class AsyncRequest final : private core::IncomingPacketsProcessor {
public:
    static constexpr size_t maxHeadSize = 10240;
    /// Answers are held in memory, so a server must not be able to send without end.
    static constexpr size_t maxBodySize = 128 * 1024 * 1024;

    enum class Outcome {
        None,
        Answered,
        Failed,  ///< no link, a bad status or head, or the link was lost too soon; worth another attempt
        Refused, ///< the queue had no room for it
        GivenUp, ///< the server can't be reached or is silent, and the queue is to run empty
        Invalid, ///< its endpoint is unfit to send
    };

    /// Copies `body`.
    AsyncRequest(Endpoint endpoint, cstl::Bytes body);

    Endpoint const& endpoint() const { return _endpoint; }

    /// Of the latest attempt.
    Outcome outcome() const { return _outcome; }

    /// For a request that is repeated until it gets through: from now on there is a pause before each
    /// attempt, and the log gets only what the attempt before hasn't left there.
    void slowDown() { _isSlow = true; }

    /// For a request that needn't wait for the earlier ones to its server while those are repeated.
    void passOthers() { _passesOthers = true; }

    /// The answer's body; empty unless there is an answer.
    cstl::Bytes body() const;

private:
    friend class AsyncSendQueue;

    static constexpr uint32_t pauseMs = 250;

    bool isDue() const;
    /// Of the requests that needn't wait, the one with the earliest goes next.
    int64_t turn() const;
    /// Whether the next request to the same server has to wait for this one.
    bool holdsBack(AsyncRequest const& next) const;

    /// Makes one attempt, and blocks until it has its outcome. `isHurried` is the queue's.
    void send(core::Driver& driver, std::atomic<bool> const& isHurried);

    /// Fails the present attempt, and every later one. Any thread.
    void abort();

    /// Forgets the last attempt. False when this one has failed already.
    bool _begin(core::LinkPtr const& link);
    void _exchange(core::LinkPtr const& link, std::atomic<bool> const& isHurried);
    void _awaitOutcome(std::atomic<bool> const& isHurried);

    void onIncomingPackets(core::LinkPtr const& link, cstl::Bytes bytes) override;
    void onLinkDisconnected(core::LinkPtr const& link) override;

    // These give false when the attempt has failed.
    bool _takeHead(cstl::Bytes& bytes);
    bool _acceptHead();
    bool _takeBody(cstl::Bytes bytes);
    bool _reserve(size_t capacity);

    /// Only the first outcome of an attempt counts.
    void _finish(Outcome outcome);

    Endpoint const _endpoint;
    /// The head and the body.
    std::string _text;
    bool _isSlow = false;
    bool _passesOthers = false;
    int64_t _addTime = 0;
    int64_t _lastAttemptEnd = 0;
    /// In the latest attempt.
    bool _hasReachedServer = false;
    /// Failed attempts that have reached the server.
    uint32_t _dropCount = 0;
    ovs::LogRounds _logRounds;

    /// Guards the rest while an attempt runs, since the link's reader thread fills it in.
    thread::CriticalSection _lock;
    thread::Condition _finished;
    Outcome _outcome = Outcome::None;
    bool _isAborted = false;
    core::LinkPtr _link;
    /// Since the server's last bytes.
    uint32_t _silentMs = 0;
    char _headBuffer[maxHeadSize];
    ResponseHead _head{_headBuffer};
    /// Without one, the body ends with the link.
    std::optional<size_t> _announcedSize;
    mem::PoolArray<std::byte> _answer;
    size_t _received = 0;
};

} // namespace net::http
