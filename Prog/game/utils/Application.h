#pragma once

#include "str/Utf.h"

namespace utils {

/// Shows a message box until the user closes it, and asks for the application's end if that was with its
/// button. The platform has its own caption for the button. Any thread.
void showMessageAndTerminate(Utf16 const* title, Utf16 const* text, Utf16 const* button);

/// The platform's hook on each answer of a game server; this one needs none. Any thread.
inline void identity() {}

} // namespace utils
