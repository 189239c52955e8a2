#include "threadutil/AsyncCaller.h"

#include "threadutil/Manager.h"

namespace threadutil {

using thread::Priority;

AsyncCaller::MyThreadObject::MyThreadObject(AsyncCaller& caller)
    : ThreadObject(Priority::between(Priority::current(), Priority::maximum()),
                   thread::StackSize(caller._stackSize), "AsyncCaller Thread"),
      _caller(caller) {}

void AsyncCaller::MyThreadObject::run() {
    _caller._callee();
    Manager::post(&_killMyThread, &_caller);
}

bool AsyncCaller::start() {
    if (_thread && _thread->getState() != MyThreadObject::State::Finished) {
        return false;
    }
    _destroyThread();
    if (!_thread.emplace(*this).start()) {
        _thread.reset();
    }
    return hasThread();
}

void AsyncCaller::_killMyThread(void volatile* caller) {
    static_cast<AsyncCaller*>(const_cast<void*>(caller))->_destroyThread();
}

void AsyncCaller::_destroyThread() {
    _thread.reset();
    // Only now has the thread surely made its request, which must not hit the next thread or a dead caller.
    Manager::cancel(&_killMyThread, this);
}

} // namespace threadutil
