/*
 * Serves queued requests one at a time through reads on another driver's file, as a state machine
 * without a thread of its own. `wake`, `pump` and the end of an inner read all lead to `_drain`,
 * which lets one thread at a time step `_processNext` until it has to wait. The hooks of the
 * derived class decide whether a step starts another inner read or ends the current request.
 */
#include "fs/async/RelayDriver.h"

#include <limits>
#include <utility>

namespace fs::async {

bool RelayDriver::allocateInnerBuffer(uint32_t size) {
    if (size > std::numeric_limits<int32_t>::max() - bufferAlignment) {
        return false;
    }
    size_t space = size + bufferAlignment;
    _rawBuffer.reset(new (std::nothrow) uint8_t[space]);
    void* start = _rawBuffer.get();
    if (!start) {
        return false;
    }
    // The 256 spare bytes give `std::align` room to move the start up to a multiple of 256, which
    // takes 255 at most.
    _buffer = {static_cast<uint8_t*>(std::align(bufferAlignment, size, start, space)), size};
    return true;
}

void RelayDriver::readInner(File& file, uint32_t offset, uint32_t size) {
    Request* const innerRequest = file.readAsync(offset, size, _buffer.data(), this);
    if (!innerRequest) {
        failCurrent();
        return;
    }
    // All of this is set before `start`, because the inner read may end inside that call, and its
    // handler then changes the state and lowers the count.
    _innerDriver = file.getDriver();
    _readState = ReadState::InFlight;
    ++_innerReads;
    innerRequest->start();
}

void RelayDriver::completeCurrent() {
    std::exchange(_current, nullptr)->complete();
}

void RelayDriver::failCurrent() {
    std::exchange(_current, nullptr)->fail();
}

void RelayDriver::awaitInnerReads() const {
    while (_innerReads != 0) {
        std::this_thread::yield();
    }
}

void RelayDriver::onComplete(File*, Request* innerRequest, uintptr_t) {
    _endInnerRead(*innerRequest, ReadState::Arrived);
}

void RelayDriver::onError(File*, Request* innerRequest, uintptr_t) {
    _endInnerRead(*innerRequest, ReadState::Failed);
}

void RelayDriver::_endInnerRead(Request& innerRequest, ReadState outcome) {
    // The slot goes back first: the next inner read may need that very one.
    innerRequest.remove();
    _readState = outcome;
    _drain();
    // Must come last: once the count is 0, `awaitInnerReads` may return and the driver be
    // destroyed, so no member may be touched after it.
    --_innerReads;
}

void RelayDriver::_drain() {
    // A call made from inside a hook, or by an inner read that ends within `start`, is only
    // counted here, so steps never nest.
    if (_drainCount.fetch_add(1) != 0) {
        return;
    }
    // One round answers every call that came before it began; a call that comes later earns another.
    uint32_t answered = 0;
    // If a second call comes during the first round, the count is 2, `fetch_sub(1)` returns 2 and
    // another round runs. That one gets back the 1 it answered, and the loop ends.
    do {
        answered = _drainCount;
        while (_processNext()) {
        }
    } while (_drainCount.fetch_sub(answered) != answered);
}

bool RelayDriver::_processNext() {
    switch (_readState) {
    case ReadState::InFlight:
        _innerDriver->pump();
        // False even if the pump has just ended the read: its handler called `_drain`, so another
        // round picks up the result.
        return false;
    case ReadState::Arrived:
        // Set before the hook runs, because the hook may call `readInner`, and a later reset would
        // wipe out its `InFlight`.
        _readState = ReadState::Idle;
        onInnerDataArrived(*_current);
        return true;
    case ReadState::Failed:
        _readState = ReadState::Idle;
        failCurrent();
        return true;
    case ReadState::Idle:
        break;
    }

    _current = takeQueuedRequest();
    if (!_current) {
        return false;
    }
    _current->progress(0);
    onRequestTaken(*_current);
    return true;
}

} // namespace fs::async
