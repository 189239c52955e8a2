#pragma once

#include "cstl/RefPtr.h"
#include "game/net/events/EventQueue.h"
#include "thread/Condition.h"

namespace net {

/// The events of the connection to a peer, who may send faster than the scripts listen, and whom they may
/// leave before they have heard everything. Any thread.
class PeerEvents final : public cstl::RefObject {
public:
    /// So much of what the peer sends can wait; an event counts as its text and a little more.
    static constexpr size_t maxWaitingBytes = 65536;

    /// The queue must live until `drop`.
    explicit PeerEvents(EventQueue& queue) : _queue(queue) {}

    /// Posts a change of the connection itself, without waiting.
    void post(EventQueue::Event event) { _post(0, std::move(event)); }

    /// Posts what the peer has sent, `size` bytes. While too much waits already, so does the caller, and in
    /// the end the peer.
    void postReceived(size_t size, EventQueue::Event event);

    /// While this is off nobody waits. For a thread that is about to wait for the poster.
    void setMayWait(bool mayWait);

    /// From now on the scripts hear nothing more, and nobody waits.
    void drop();

private:
    void _post(size_t size, EventQueue::Event event);
    /// Makes room again. False when the event was dropped.
    bool _take(size_t size);

    EventQueue& _queue;
    thread::CriticalSection _lock;
    thread::Condition _changed;
    size_t _waitingBytes = 0;
    bool _mayWait = true;
    bool _isDropped = false;
};

} // namespace net
