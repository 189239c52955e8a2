#pragma once

#include "cstl/Event.h"
#include "cstl/StringDC.h"

// All that the screen keyboard and the rest of the game know of each other.
namespace input {

using KeyboardText = cstl::StringDC<unsigned short>;
using KeyboardSignal = cstl::Event0<cstl::PolicyMultithreadCriticalSection>;
using KeyboardTextSignal = cstl::Event1<KeyboardText, cstl::PolicyMultithreadCriticalSection>;

// From the keyboard. The one on this platform raises only the first.
extern KeyboardTextSignal onSendPressed;
extern KeyboardSignal onHideKeyboard;
extern KeyboardSignal onNameWasRemoved;

// To the keyboard: the name that the text begins with, and a press of the send key.
extern KeyboardTextSignal setPlayerName;
extern KeyboardSignal setEnter;

} // namespace input
