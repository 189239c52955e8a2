#pragma once

#include "cstl/Singleton.h"
#include "luax/Table.h"

namespace dbg {

/// Tells a script when a hidden key goes down. It outlives a restart of the scripts; its listener doesn't,
/// because a `luax::Object` empties when its state closes. UI thread only.
class CheatInput : public cstl::Singleton<CheatInput> {
public:
    /// The index of the hidden key on the keyboard-type devices.
    static constexpr int cheatKey = 61;

    /// Off at first.
    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }

    /// The listener is a table with the method `onCheatPressed`.
    void registerListener(luax::Object const& listener) { _listener = luax::Table(listener); }
    void unregisterListener() { _listener.reset(); }

    /// Reads the key. Four fingers bring up the device "ScreenKeyboard" for it, where there is one.
    void update(float elapsed);

    /// Takes the key's value in this frame, and answers whether that made it call the listener.
    bool onKeyValue(float value);

private:
    bool _enabled = false;
    bool _pressed = false;
    luax::Table _listener;
};

} // namespace dbg
