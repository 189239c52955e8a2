/*
 * Checks the arguments and leaves the waiting to a `Deadline`.
 */
#include "platform/base/Timer.h"

namespace Tizen::Base::Runtime {

result Timer::Construct(ITimerEventListener& listener) {
    _listener = &listener;
    return Result::Success;
}

result Timer::Start(int milliseconds) {
    // The deadline's callback uses `_listener` unchecked, so no start may pass before `Construct`.
    if (!_listener) {
        return Result::InvalidState;
    }
    if (milliseconds < 0) {
        return Result::InvalidArgument;
    }
    _deadline.setAfter(std::chrono::milliseconds(milliseconds));
    return Result::Success;
}

result Timer::Cancel() {
    _deadline.cancel();
    return Result::Success;
}

} // namespace Tizen::Base::Runtime
