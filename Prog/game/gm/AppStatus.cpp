/*
 * Going to the background stores the calendar time, and coming back turns it into a number of
 * seconds for the listeners of awakeEvent.
 */
#include "game/gm/AppStatus.h"

#include "platform/system/SystemTime.h"
#include "shell/Main.h"

#include <algorithm>
#include <climits>

namespace appStatus {

using Tizen::System::SystemTime;

AppStatus::AppStatus() {
    crt::ext::main::becomeForegroundEvent.connect(this, &AppStatus::_onForeground);
    crt::ext::main::becomeBackgroundEvent.connect(this, &AppStatus::_onBackground);
}

AppStatus::~AppStatus() {
    crt::ext::main::becomeForegroundEvent.disconnect(this, &AppStatus::_onForeground);
    crt::ext::main::becomeBackgroundEvent.disconnect(this, &AppStatus::_onBackground);
}

void AppStatus::_onForeground() {
    // Set before the event fires, so its listeners already see isJustResumed() as true.
    _justResumed = true;
    // Taking the time out also clears it: a foreground event with no background event before it
    // fires nothing.
    if (auto const leftAt = std::exchange(_leftAt, std::nullopt)) {
        auto const away = SystemTime::GetCurrentTime().GetTimePoint() - leftAt->GetTimePoint();
        // Cut towards zero, so 59.9 seconds count as 59. A clock set back by a minute gives -60,
        // which goes out as 0.
        int64_t const seconds = std::chrono::duration_cast<std::chrono::seconds>(away).count();
        // The user may have set the clock meanwhile.
        awakeEvent.emit(static_cast<int>(std::clamp<int64_t>(seconds, 0, INT_MAX)));
    }
}

void AppStatus::_onBackground() {
    _leftAt = SystemTime::GetCurrentTime();
}

} // namespace appStatus
