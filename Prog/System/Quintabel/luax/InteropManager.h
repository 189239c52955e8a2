#pragma once

#include "cstl/Singleton.h"
#include "luax/Object.h"

namespace luax {

/// The native side's door to the scripts' globals. Creating the one instance, for each state anew, registers
/// the Lua classes `luax.Object` and `luax.Table`, through which scripts pass Lua values to bindings. UI
/// thread only.
class InteropManager : public cstl::Singleton<InteropManager> {
public:
    InteropManager();

    /// Empty for nil, and while the Lua host is not running.
    static Object getGlobal(char const* name);

    /// Has every cached table read its values again.
    static void reloadCachedTables();
};

} // namespace luax
