#include "debug/lua/Callstack.h"

#include "debug/lua/DebugInfoManager.h"
#include "ovs/Log.h"

namespace debug::lua {
namespace {

constexpr size_t callstackBufferSize = 2048;

template <class... Parts>
void logAlways(int level, Parts... parts) {
    ovs::LogMsgBody message(level, "debug.lua");
    (message.stream() << ... << parts);
    ovs::Log::trace(message);
}

} // namespace

void logCallstack(bool asError, lua_State* thread) {
    int const level = asError ? ovs::MSG_ERROR : ovs::MSG_REPORT;
    if (!asError && !ovs::Log::isEnabled(level)) {
        return;
    }
    DebugInfoManager const* const manager = DebugInfoManager::instance();
    if (!manager) {
        logAlways(level, "DebugInfoManager doesn't exist");
        return;
    }
    thread = thread ? thread : manager->state();
    logAlways(level, "L(", static_cast<void const*>(thread), "); callstack: ");
    char callstack[callstackBufferSize];
    if (manager->formatCallstack(callstack, sizeof callstack, thread) > 0) {
        logAlways(level, callstack);
    }
}

} // namespace debug::lua
