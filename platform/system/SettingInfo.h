#pragma once

#include "platform/base/String.h"

namespace Tizen::System {

/// The user's phone settings: fixed defaults, unless data/phone-settings.ini names others in its section
/// "Settings". A key that is unknown, or holds another type, fails and leaves `value` alone. Any thread.
struct SettingInfo {
    static constexpr char const* DeviceName = "device.name";
    // Switches.
    static constexpr char const* Gps = "location.gps";
    static constexpr char const* SilentMode = "sound.silentmode";
    // From 0 to 15.
    static constexpr char const* MediaVolume = "sound.media.volume";
    static constexpr char const* SystemVolume = "sound.system.volume";
    static constexpr char const* NotificationVolume = "sound.notification.volume";
    static constexpr char const* RingtoneVolume = "sound.ringtone.volume";

    static result GetValue(Base::String const& key, Base::String& value);
    static result GetValue(Base::String const& key, int& value);
    static result GetValue(Base::String const& key, bool& value);
};

} // namespace Tizen::System
