#pragma once

#include "platform/base/DateTime.h"
#include "platform/host/Deadline.h"

namespace Tizen::System {

class Alarm;

class IAlarmEventListener {
public:
    virtual ~IAlarmEventListener() = default;
    virtual void OnAlarmExpired(Alarm& alarm) = 0;
};

/// Calls its listener when the system time has reached a moment, in the background too. It ends with the
/// process. UI thread only.
class Alarm {
public:
    result Construct(IAlarmEventListener& listener);

    /// Replaces an earlier moment. One in the past goes off on the next turn of the event loop.
    result Set(Base::DateTime const& moment);
    result Cancel();

private:
    void _wait();
    void _check();

    IAlarmEventListener* _listener = nullptr;
    Base::DateTime _moment;
    platform::Deadline _deadline{[this] { _check(); }};
};

} // namespace Tizen::System
