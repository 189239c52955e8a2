#include "net/core/Link.h"

#include "net/core/Driver.h"
#include "net/core/LinkVisit.h"
#include "thread/Clock.h"
#include "thread/Thread.h"

namespace net::core {
namespace {

/// Lets the last owner of a link give a running delivery a moment to end, so that the link is closed, its
/// slot free and its driver gone when the release returns. After that moment the delivering thread does all
/// this.
class VisitWait {
public:
    /// False once the moment is over. A thread that is delivering itself never waits.
    bool pause() {
        if (LinkVisit::isInProgress()) {
            return false;
        }
        int64_t const now = timer::getMicroseconds();
        if (_deadline == 0) {
            _deadline = now + limitMicroseconds;
        }
        if (now >= _deadline) {
            return false;
        }
        thread::sleepMicroseconds(stepMicroseconds);
        return true;
    }

private:
    static constexpr int64_t limitMicroseconds = 500'000;
    static constexpr uint64_t stepMicroseconds = 50;

    int64_t _deadline = 0;
};

} // namespace

void Link::send(cstl::Bytes packet) {
    // A failed write notifies processors, which may drop the caller's use.
    LinkPtr const self(this);
    SendTargetList target{this};
    _driver.send(&target, {packet});
}

bool Link::addProcessor(IncomingPacketsProcessor* processor) {
    bool const isAdded = attachProcessor(processor);
    startReceiving();
    return isAdded;
}

void Link::addRef() {
    if (_counts.fetch_add(oneUse) == 0) {
        _driver.addRef();
    }
}

void Link::release() {
    _subtract(oneUse);
}

LinkPtr Link::tryFirstUse() {
    if (!_driver.tryAddRef()) {
        return nullptr;
    }
    _counts = oneUse;
    return LinkPtr::adopt(this);
}

bool Link::_tryAddVisit() {
    uint32_t counts = _counts;
    while (counts != 0) {
        if (_counts.compare_exchange_weak(counts, counts + oneUse + oneVisit)) {
            return true;
        }
    }
    return false;
}

void Link::_subtract(uint32_t amount) {
    VisitWait wait;
    for (;;) {
        uint32_t counts = _counts;
        bool const isLastOwner = amount == oneUse && _usesIn(counts) == _visitsIn(counts) + 1;
        if (_usesIn(counts) > 1) {
            if (!(isLastOwner && wait.pause()) && _counts.compare_exchange_weak(counts, counts - amount)) {
                return;
            }
        } else if ((counts & retiredFlag) == 0) {
            if (_counts.compare_exchange_weak(counts, counts | retiredFlag)) {
                retire();
            }
        } else if (_counts.compare_exchange_weak(counts, 0)) {
            break;
        }
    }
    // From reset() on the slot may have a new owner.
    Driver& driver = _driver;
    reset();
    driver.release();
}

} // namespace net::core
