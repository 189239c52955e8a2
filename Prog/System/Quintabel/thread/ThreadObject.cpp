/*
 * Runs a virtual run() on a detached pthread and follows it by its state and thread id. start()
 * returns once the new thread has written its id, and wait() once the state is no longer Running.
 * As a detached thread can't be joined, that state is how others learn of its end. A derived class
 * should call wait() in its own destructor, before the members that run() uses are gone.
 */
#include "thread/ThreadObject.h"

#include "crt/Output.h"
#include "str/CString.h"
#include "trace/Profile.h"

#include <algorithm>

namespace thread {
namespace {

/// The graphics driver's shader compiler, the resolver and the sanitizers need far more than our own code
/// does. Only the pages that a thread touches cost memory.
constexpr size_t smallestRealStack = 4 << 20;

/// So that debuggers and `top` show it. The kernel keeps 15 characters.
void setSystemThreadName(char const* name) {
    // pthread_setname_np refuses a longer name instead of cutting it.
    char shortName[16];
    str::copy(shortName, name);
    pthread_setname_np(pthread_self(), shortName);
}

} // namespace

ThreadObject::ThreadObject(Priority priority, StackSize stackSize, char const* name)
    : ThreadObject(ThreadParams(priority, stackSize), name) {}

ThreadObject::ThreadObject(ThreadParams const& params, char const* name) : _params(params) {
    str::copy(_name, name ? name : "<unnamed>");
}

ThreadObject::~ThreadObject() {
    if (_state == State::Running) {
        crt::detail::output("WARNING: thread's run() method is not finished before ~ThreadObject(). "
                            "Use wait() call to be sure about your data safety.");
    }
    if (isCurrentThread()) {
        crt::detail::output(
            "Fatal: ThreadObject dtor is called in it's run() method. It is strictly forbidden. "
            "Id: %d\n",
            static_cast<int>(_threadId));
    }
    // Even a finished thread may still be on its way out of the lock.
    wait();
}

bool ThreadObject::start() {
    State expected = State::Created;
    // Only Created passes, so an object starts at most once, even with two callers. Running is set
    // before the thread exists, so that a wait() in between doesn't return early.
    if (!_state.compare_exchange_strong(expected, State::Running)) {
        return false;
    }
    if (int const error = _createThread()) {
        crt::detail::output("failed calling pthread_create with code %d\n", error);
        _endIn(State::StartFailed);
        return false;
    }
    ScopedLock const lock(_lock);
    _changed.wait(_lock, [this] { return _threadId != 0; });
    return true;
}

void ThreadObject::wait() {
    ScopedLock const lock(_lock);
    // The thread itself may pass, or it would wait for its own end.
    _changed.wait(_lock, [this] { return _state != State::Running || isCurrentThread(); });
}

int ThreadObject::_createThread() {
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setdetachstate(&attributes, PTHREAD_CREATE_DETACHED);
    pthread_attr_setinheritsched(&attributes, PTHREAD_EXPLICIT_SCHED);
    // A request for 64 KB gets 4 MB; one for 8 MB is kept.
    pthread_attr_setstacksize(&attributes, std::max<size_t>(_params.stackSize.bytes(), smallestRealStack));
    pthread_t handle;
    int const error = pthread_create(&handle, &attributes, _threadFunc, this);
    pthread_attr_destroy(&attributes);
    return error;
}

void* ThreadObject::_threadFunc(void* object) {
    auto& self = *static_cast<ThreadObject*>(object);
    setSystemThreadName(self._name);
    {
        ScopedLock const lock(self._lock);
        self._threadId = getCurrentThreadId();
        self._changed.signalAll();
    }
    tq::profile::nameCurrentThread(self._name);
    self.run();
    tq::profile::writeThreadEnd();
    // Nothing may touch the object after this, since a destructor that waits for the state can
    // then finish.
    self._endIn(State::Finished);
    return nullptr;
}

void ThreadObject::_endIn(State state) {
    ScopedLock const lock(_lock);
    _state = state;
    // Signalled under the lock, so a waiter can't go on to destroy the condition before this call
    // is done.
    _changed.signalAll();
}

} // namespace thread
