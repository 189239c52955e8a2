#include "swf/ThreadSafeMovieControllerListener.h"

#include "swf/PlayerLock.h"
#include "thread/Thread.h"

#include <atomic>
#include <utility>
#include <vector>

namespace swf {
namespace {

struct QueuedEvent {
    /// Null once the event has been delivered or dropped.
    ThreadSafeMovieControllerListener* listener;
    MovieController* controller;
    MovieEvent event;
};

/// Up to this many events between two deliveries take no allocation.
constexpr size_t usualQueueLength = 64;

constinit std::atomic<thread::ThreadId> boundThread = 0;

// The player's lock guards both.
constinit std::vector<QueuedEvent> queue;
constinit size_t nextToDeliver = 0;

template <class Predicate>
void dropEvents(Predicate isStale) {
    PlayerLock const lock;
    for (QueuedEvent& queued : queue) {
        if (isStale(queued)) {
            queued.listener = nullptr;
        }
    }
}

} // namespace

ThreadSafeMovieControllerListener::~ThreadSafeMovieControllerListener() {
    breakListenerLink();
    dropEvents([this](QueuedEvent const& queued) { return queued.listener == this; });
}

void ThreadSafeMovieControllerListener::dropEventsOf(MovieController const& controller) {
    dropEvents([&](QueuedEvent const& queued) { return queued.controller == &controller; });
}

void ThreadSafeMovieControllerListener::handleEvent(MovieController* controller, MovieEvent event) {
    if (isBoundThread()) {
        threadSafeHandleEvent(controller, event);
    } else {
        PlayerLock const lock;
        queue.push_back({this, controller, event});
    }
}

void ThreadSafeMovieControllerListener::bindRpcGroupToCurrentThread() {
    PlayerLock const lock;
    boundThread = thread::getCurrentThreadId();
    queue.reserve(usualQueueLength);
}

bool ThreadSafeMovieControllerListener::isBoundThread() {
    return boundThread == thread::getCurrentThreadId();
}

void ThreadSafeMovieControllerListener::processRpcGroup() {
    PlayerLock const lock;
    while (nextToDeliver < queue.size()) {
        QueuedEvent const queued = std::exchange(queue[nextToDeliver++], {});
        if (queued.listener) {
            PlayerLock::Pause const pause;
            queued.listener->threadSafeHandleEvent(queued.controller, queued.event);
        }
    }
    queue.clear();
    nextToDeliver = 0;
}

} // namespace swf
