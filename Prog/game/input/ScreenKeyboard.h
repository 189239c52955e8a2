#pragma once

namespace input {

inline constexpr char const* screenKeyboardName = "ExtScreenKeyboard";

/// Adds the platform's screen keyboard to the input manager, hidden. "KeyboardSignals.h" has its signals.
void createExtScreenKeyboardDevice();

/// Shows or hides it; does nothing while there is none.
void enableScreenKeyboard(bool enabled);

} // namespace input
