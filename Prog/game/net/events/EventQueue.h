#pragma once

#include "cstl/Singleton.h"
#include "thread/CriticalSection.h"

#include <functional>
#include <utility>
#include <vector>

namespace net {

/// Everything that scripts hear from outside waits in such a queue, in the order in which it came. The
/// network manager's is the singleton, and each chat service has one of its own.
class EventQueue final {
public:
    using Event = std::function<void()>;

    /// Any thread, and it never waits. What a peer may send without end goes through `PeerEvents` instead.
    void post(Event event);

    /// Runs what had come when it began. What comes meanwhile waits for the next time, so a listener may
    /// always ask again. Does nothing inside an event. UI thread only.
    void deliver();

    /// Drops what waits, and all that is still to come. UI thread only.
    void close();

private:
    std::vector<Event> _takeAll();

    thread::CriticalSection _lock;
    std::vector<Event> _waiting;
    bool _isClosed = false;
    bool _isDelivering = false;
};

/// Posts to the network manager's queue, whose events run in its next update. Scripts also run before the
/// manager has started and after it has stopped; nobody can be told then, and the event is dropped.
inline void postToScripts(EventQueue::Event event) {
    if (EventQueue* const queue = cstl::Singleton<EventQueue>::instance()) {
        queue->post(std::move(event));
    }
}

} // namespace net
