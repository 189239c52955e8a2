/*
 * Defines the signal objects through which keyboard and game reach each other.
 */
#include "game/input/KeyboardSignals.h"

namespace input {

KeyboardTextSignal onSendPressed;
KeyboardSignal onHideKeyboard;
KeyboardSignal onNameWasRemoved;
KeyboardTextSignal setPlayerName;
KeyboardSignal setEnter;

} // namespace input
