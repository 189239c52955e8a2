#pragma once

#include "cstl/Singleton.h"

namespace ui {

/// Gives the running Lua state two slots for functions, as three globals that outlast it:
///
///     registerHandler(getFunctor(0), f)    -- or 1; getFunctor gives nil for any other index
///     spikeFunctors()                      -- calls both, and passes their errors on
///
/// The game doesn't create it. UI thread only.
class LuaWrapper : public cstl::Singleton<LuaWrapper> {
public:
    LuaWrapper();
};

} // namespace ui
