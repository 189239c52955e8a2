#pragma once

#include "platform/base/Result.h"
#include "platform/host/Deadline.h"

namespace Tizen::Base::Runtime {

class Timer;

class ITimerEventListener {
public:
    virtual ~ITimerEventListener() = default;
    virtual void OnTimerExpired(Timer& timer) = 0;
};

/// Calls its listener once for each start. UI thread only. The listener may restart or destroy the timer, and
/// is never entered again by this timer while it runs (in a message box, say). Starting allocates nothing.
class Timer {
public:
    result Construct(ITimerEventListener& listener);

    /// Replaces an earlier start. With 0 the timer expires on the next turn of the event loop.
    result Start(int milliseconds);
    result Cancel();

private:
    ITimerEventListener* _listener = nullptr;
    platform::Deadline _deadline{[this] { _listener->OnTimerExpired(*this); }};
};

} // namespace Tizen::Base::Runtime
