#pragma once

#include "cstl/Singleton.h"

#include <string>

struct lua_State;

namespace lua {

/// Reads script files from below the script root, through the mount table. The Lua host owns the one
/// instance. UI thread only.
class ModuleManager : public cstl::Singleton<ModuleManager> {
public:
    explicit ModuleManager(char const* scriptRoot) : _root(scriptRoot) {}

    /// Compiles the script and has the Lua global `loadAndImport` run it. False only when the file cannot be
    /// read or compiled, which is logged if `logFailure` is not 0; an error in the script goes to the host's
    /// error handler.
    bool loadAndImport(char const* script, int logFailure = 1);

    /// Gives scripts `lua.loadModule(name)`: the compiled file, or nil and a line in the log.
    static void registerBindings(lua_State* state);

private:
    /// Pushes the compiled script, or nothing when it gives false.
    bool _load(lua_State* state, char const* script, bool logFailure) const;

    std::string _root;
};

} // namespace lua
