#pragma once

#include "platform/base/String.h"

namespace Tizen::System {

/// Facts about the device. An unknown key answers `ObjectNotFound` and leaves `value` alone. Any thread.
struct SystemInfo {
    static constexpr char const* ScreenWidth = "screen.width";
    static constexpr char const* ScreenHeight = "screen.height";
    // Texts. Both are made up from the machine and the program's root folder: they stay the same from run to
    // run, differ between two installations, and tell nothing about the real hardware.
    static constexpr char const* UniqueDeviceId = "device.id";
    static constexpr char const* WifiMacAddress = "wifi.address";

    static result GetValue(Base::String const& key, int& value);
    static result GetValue(Base::String const& key, Base::String& value);
};

} // namespace Tizen::System
