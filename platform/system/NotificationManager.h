#pragma once

#include "platform/base/Log.h"
#include "platform/base/String.h"

namespace Tizen::Shell {

/// The phone's notification tray. Here it is the log.
class NotificationManager {
public:
    result Notify(Base::String const& alertText) const {
        platform::log(platform::logTag, "notification: %s", alertText.ToUtf8().c_str());
        return Result::Success;
    }
};

} // namespace Tizen::Shell
