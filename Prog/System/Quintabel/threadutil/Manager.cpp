#include "threadutil/Manager.h"

#include "thread/CriticalSection.h"

namespace threadutil {
namespace {

constexpr int timerPriority = 1;

/// Guards the pending calls and `runningManager`, which is how other threads find the instance.
constinit thread::CriticalSection managerLock;
constinit Manager* runningManager = nullptr;

} // namespace

Manager::Manager() : HDL_TIMER(timerPriority) {
    thread::ScopedLock lock(managerLock);
    runningManager = this;
}

Manager::~Manager() {
    thread::ScopedLock lock(managerLock);
    _runPending();
    runningManager = nullptr;
}

void Manager::post(Function function, void volatile* argument) {
    thread::ScopedLock lock(managerLock);
    if (runningManager) {
        runningManager->_calls.push_back({function, argument});
    }
}

void Manager::cancel(Function function, void volatile* argument) {
    thread::ScopedLock lock(managerLock);
    if (!runningManager) {
        return;
    }
    for (Call& call : runningManager->_calls) {
        if (call.function == function && call.argument == argument) {
            call = {};
        }
    }
}

void Manager::OnTimer(float) {
    thread::ScopedLock lock(managerLock);
    _runPending();
}

void Manager::_runPending() {
    while (_nextCall < _calls.size()) {
        if (Call const call = _calls[_nextCall++]; call.function) {
            // The function may wait for a thread that is about to post.
            managerLock.unlock();
            call.function(call.argument);
            managerLock.lock();
        }
    }
    _calls.clear();
    _nextCall = 0;
}

} // namespace threadutil
