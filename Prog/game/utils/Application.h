#pragma once

#include "str/Utf.h"

namespace utils {

/// Shows a message box until the user closes it, and asks for the application's end if that was with its
/// button. The platform has its own caption for the button. Any thread.
void showMessageAndTerminate(Utf16 const* title, Utf16 const* text, Utf16 const* button);

/// The platform's hook on each answer of a game server; this one needs none. Any thread.
inline void identity() {}

/// The platform's hook before the game starts; this one needs none.
inline void appInitHook() {}

} // namespace utils

namespace splash {

/// Takes the splash screen away, on a platform that shows one.
inline void destroy() {}

} // namespace splash
