#pragma once

#include "thread/Condition.h"
#include "thread/Thread.h"
#include "thread/ThreadParams.h"

#include <atomic>
#include <cstddef>

namespace thread {

/// A named thread that executes run() once. A derived class calls wait() in its own destructor, because by
/// the time this one runs, the members that run() uses are gone. It must never be destroyed from run().
class ThreadObject {
public:
    enum class State : uint32_t { Created, Running, Finished, StartFailed };

    static constexpr size_t maxNameLength = 27;

    /// A longer name is cut.
    ThreadObject(Priority priority, StackSize stackSize, char const* name = nullptr);
    explicit ThreadObject(ThreadParams const& params, char const* name = nullptr);
    ThreadObject(ThreadObject const&) = delete;
    ThreadObject& operator=(ThreadObject const&) = delete;
    virtual ~ThreadObject();

    /// Returns once the thread is under way. False when it was started before or cannot be created.
    bool start();

    /// Returns once run() has finished; at once when the thread was never started, or is the calling one.
    void wait();

    State getState() const { return _state; }
    char const* getName() const { return _name; }
    Priority getPriority() const { return _params.priority; }

    /// Whether the caller is inside this object's run().
    bool isCurrentThread() const { return _state == State::Running && _threadId == getCurrentThreadId(); }

protected:
    virtual void run() = 0;

private:
    static void* _threadFunc(void* object);
    int _createThread();
    void _endIn(State state);

    ThreadParams _params;
    char _name[maxNameLength + 1] = {};
    std::atomic<State> _state{State::Created};
    std::atomic<ThreadId> _threadId{0};
    CriticalSection _lock;
    Condition _changed;
};

} // namespace thread
