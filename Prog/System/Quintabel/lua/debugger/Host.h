#pragma once

#include "cstl/Singleton.h"
#include "ovs/Log.h"

namespace lua::debugger {

/// The place of the remote Lua debugger, which this build leaves out whatever the command line asks for.
class Host : public cstl::Singleton<Host> {
public:
    Host() { OVS_LOG_REPORT("lua.debugger") << "lua debugger disabled!"; }
};

} // namespace lua::debugger
