#pragma once

#include "cstl/Event.h"
#include "cstl/Singleton.h"

namespace lua {

/// The size of the Lua heap. The setting "LuaMemoryHeapSize" is only reported, and doesn't change it.
inline constexpr unsigned defaultHeapBytes = 20 * 1024 * 1024;

/// Tells its listeners when a developer asks for the scripts to be reloaded. It is made anew with each Lua
/// state. UI thread only.
class ScriptReloader : public cstl::Singleton<ScriptReloader> {
public:
    ScriptReloader();

    /// Has the next update notify the listeners.
    void requestReload() { _pending = true; }

    void update(float elapsed);

    cstl::Event0<> reloadEvent;

private:
    bool _pending = false;
};

} // namespace lua
