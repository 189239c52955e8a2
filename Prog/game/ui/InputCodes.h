#pragma once

#include <cstdint>

namespace ui {

/// What an input handler can listen to. Scripts know the numbers.
enum InputCode : int {
    InputCode_Left,
    InputCode_Right,
    InputCode_Up,
    InputCode_Down,
    InputCode_Accept,
    /// The back key, and the only one of a controller's codes that the phone can give.
    InputCode_Reject,
    InputCode_Custom0,
    InputCode_Custom1,
    InputCode_Custom2,
    InputCode_Custom3,
    InputCode_Custom4,
    InputCode_Custom5,
    InputCode_Custom6,
    InputCode_Custom7,
    InputCode_Custom8,
    InputCode_Custom9,
    InputCode_L3,
    InputCode_R3,
    InputCode_LstickLeft,
    InputCode_LstickRight,
    InputCode_LstickUp,
    InputCode_LstickDown,
    InputCode_RstickLeft,
    InputCode_RstickRight,
    InputCode_RstickUp,
    InputCode_RstickDown,

    // These go to cursor handlers, and all others to ordinary handlers.
    InputCode_CursorEnter,
    InputCode_CursorLeave,
    InputCode_CursorDown,
    InputCode_CursorUp,
    InputCode_CursorWheelUp,
    InputCode_CursorWheelDown,
    InputCode_CursorDragX,
    InputCode_CursorDragY,
    InputCode_CursorDragEnter,
    InputCode_CursorDragLeave,

    InputCode_CursorSwipeLeft,
    InputCode_CursorSwipeRight,
    InputCode_CursorSwipeUp,
    InputCode_CursorSwipeDown,

    InputCode_Count
};

/// When a handler wants to hear of a key.
enum StateCode : int {
    StateCode_SingleFront,
    StateCode_AutoRepeat,
    StateCode_SimpleKey,
    StateCode_SingleBack,
    StateCode_Count
};

inline constexpr uint32_t VirtualDeviceId_All = UINT32_MAX;
inline constexpr uint32_t RealDeviceId_None = UINT32_MAX;

/// The value of a code that has none in this frame.
inline constexpr int noInput = -1;

} // namespace ui
