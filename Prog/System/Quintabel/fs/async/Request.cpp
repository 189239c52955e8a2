#include "fs/async/Request.h"

#include "fs/async/Driver.h"
#include "fs/async/LogChannel.h"

namespace fs::async {

void Request::start() {
    // Once queued, the slot may be finished, removed and reused at any moment.
    Driver* const driver = _driver;
    _handler->onStart(_file, this, _user);
    _state = State::Queued;
    driver->wake();
}

void Request::remove() {
    File* const file = _file;
    if (!_changeState(State::Queued, State::Free)) {
        while (_state == State::Processing) {
            _driver->pump();
            std::this_thread::yield();
        }
        _awaitHandler();
        if (!_changeState(State::Done, State::Free) && !_changeState(State::Failed, State::Free)) {
            OVS_LOG_FATAL(logChannel)
                << "Failed to remove request, final state is: " << static_cast<uint32_t>(getState());
        }
    }
    // Last of all: whoever polls this count may close the file as soon as it reads 0.
    --file->_activeRequests;
}

void Request::progress(uint32_t bytesDone) {
    _bytesDone.store(bytesDone, std::memory_order_release);
    _handler->onProgress(_file, this, _user);
}

void Request::complete() {
    progress(_size);
    _finish(State::Done);
}

void Request::fail() {
    _finish(State::Failed);
}

void Request::_finish(State outcome) {
    bool removedByHandler = false;
    _removedByHandler = &removedByHandler;
    // Whoever sees the outcome also sees that its handler is running.
    _notifyingThread.store(std::this_thread::get_id(), std::memory_order_relaxed);
    _state.store(outcome, std::memory_order_release);
    if (outcome == State::Done) {
        _handler->onComplete(_file, this, _user);
    } else {
        _handler->onError(_file, this, _user);
    }
    if (!removedByHandler) {
        _removedByHandler = nullptr;
        _notifyingThread.store(std::thread::id(), std::memory_order_release);
    }
}

void Request::_awaitHandler() {
    if (_notifyingThread == std::this_thread::get_id()) {
        *_removedByHandler = true;
        _removedByHandler = nullptr;
        _notifyingThread.store(std::thread::id(), std::memory_order_release);
    }
    while (_notifyingThread != std::thread::id()) {
        std::this_thread::yield();
    }
}

} // namespace fs::async
