/*
 * Passes the wish to keep the screen on to the session, and accepts the dimming flag and the
 * listener without using them.
 */
#include "platform/system/PowerManager.h"

#include "platform/host/Session.h"

namespace Tizen::System {

result PowerManager::KeepScreenOnState(bool keepOn, bool) {
    platform::Session::instance().keepScreenOn(keepOn);
    return Result::Success;
}

result PowerManager::SetScreenEventListener(IScreenEventListener&) {
    return Result::Success;
}

} // namespace Tizen::System
