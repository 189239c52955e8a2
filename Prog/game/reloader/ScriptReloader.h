#pragma once

#include "cstl/Event.h"
#include "cstl/Singleton.h"
#include "game/inp/EventGroup.h"

namespace lua {

/// The size of the Lua heap. The setting "LuaMemoryHeapSize" is only reported, and doesn't change it.
inline constexpr unsigned defaultHeapBytes = 20 * 1024 * 1024;

/// Tells its listeners when a developer asks for the scripts to be reloaded, by a key or by a call. It is
/// made anew with each Lua state. UI thread only.
class ScriptReloader : public cstl::Singleton<ScriptReloader> {
public:
    /// The index of the key on the keyboard-type devices.
    static constexpr int reloadKey = 5;

    ScriptReloader();

    /// Has the next update notify the listeners.
    void requestReload() { _pending = true; }

    void update(float elapsed);

    cstl::Event0<> reloadEvent;

private:
    bool _pending = false;
    inp::EVENT_GROUP _events;
    inp::EVENT* _trigger;
};

} // namespace lua
