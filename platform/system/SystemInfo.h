#pragma once

#include "platform/base/String.h"

namespace Tizen::System {

/// Facts about the device. An unknown key answers `ObjectNotFound` and leaves `value` alone. Any thread.
struct SystemInfo {
    static constexpr char const* ScreenWidth = "screen.width";
    static constexpr char const* ScreenHeight = "screen.height";

    static result GetValue(Base::String const& key, int& value);
};

} // namespace Tizen::System
