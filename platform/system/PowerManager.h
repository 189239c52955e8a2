#pragma once

#include "platform/base/Result.h"

namespace Tizen::System {

class IScreenEventListener {
public:
    virtual ~IScreenEventListener() = default;
    virtual void OnScreenOn() = 0;
    virtual void OnScreenOff() = 0;
};

/// UI thread only.
struct PowerManager {
    /// In a window, keeping the screen on holds the desktop's screen saver back. A desktop does not dim.
    static result KeepScreenOnState(bool keepOn, bool dimming);
    /// A desktop does not tell when its screen goes on or off, so `listener` is never called.
    static result SetScreenEventListener(IScreenEventListener& listener);
};

} // namespace Tizen::System
