#include "platform/system/Alarm.h"

#include "platform/system/SystemTime.h"

#include <algorithm>

namespace Tizen::System {

using namespace std::chrono_literals;

result Alarm::Construct(IAlarmEventListener& listener) {
    _listener = &listener;
    return Result::Success;
}

result Alarm::Set(Base::DateTime const& moment) {
    if (!_listener) {
        return Result::InvalidState;
    }
    _moment = moment;
    _wait();
    return Result::Success;
}

result Alarm::Cancel() {
    _deadline.cancel();
    return Result::Success;
}

void Alarm::_wait() {
    // The system time can be set, and the machine can sleep, so a long wait looks at the time now and then.
    constexpr std::chrono::milliseconds longestWait = 1min;
    auto const remaining = _moment.GetTimePoint() - SystemTime::GetCurrentTime().GetTimePoint();
    _deadline.setAfter(std::clamp(remaining, 0ms, longestWait));
}

void Alarm::_check() {
    if (SystemTime::GetCurrentTime() < _moment) {
        _wait();
    } else {
        _listener->OnAlarmExpired(*this);
    }
}

} // namespace Tizen::System
