#include "fs/async/BackgroundRead.h"

#include "fs/async/Driver.h"

namespace fs::async {

bool BackgroundRead::start(File& file, uint32_t offset, uint32_t size, void* destination) {
    reset();
    Request* const request = file.readAsync(offset, size, destination, this);
    if (!request) {
        return false;
    }
    _driver = file.getDriver();
    _request = request;
    _state = State::InFlight;
    request->start();
    return true;
}

BackgroundRead::State BackgroundRead::poll() {
    if (_state == State::InFlight) {
        _driver->pump();
    }
    return _state;
}

void BackgroundRead::reset() {
    if (Request* const request = _request.exchange(nullptr)) {
        request->remove();
    } else {
        // The driver's thread may be between taking the request and reporting.
        while (_state == State::InFlight) {
            std::this_thread::yield();
        }
    }
    _state = State::Idle;
}

void BackgroundRead::_finish(State outcome) {
    File::removeRequest(_request.exchange(nullptr));
    // Last of all: the owner may destroy this object as soon as it sees the outcome.
    _state = outcome;
}

} // namespace fs::async
