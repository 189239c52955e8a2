#include "debug/lua/DebugInfoManager.h"

#include "str/CString.h"

#include <lua.hpp>

namespace debug::lua {

size_t DebugInfoManager::formatCallstack(char* buffer, size_t size, lua_State* thread) const {
    if (size == 0) {
        return 0;
    }
    thread = thread ? thread : _state;
    size_t length = 0;
    lua_Debug frame;
    for (int level = 0; lua_getstack(thread, level, &frame) && lua_getinfo(thread, "Sln", &frame); ++level) {
        int const written = str::snprintf(buffer + length, size - length, "%s(%d):%s\r\n", frame.short_src,
                                          frame.currentline, frame.name ? frame.name : "(null)");
        if (written < 0) {
            break;
        }
        length += static_cast<size_t>(written);
    }
    buffer[length] = '\0';
    return length;
}

DebugInfoManager::FunctionName DebugInfoManager::nameOfFunction(int index) const {
    FunctionName name = {'?'};
    if (lua_isfunction(_state, index)) {
        lua_Debug function;
        lua_pushvalue(_state, index);
        lua_getinfo(_state, ">S", &function);
        str::snprintf(name.data(), name.size(), "%s:%d", function.short_src, function.linedefined);
    }
    return name;
}

} // namespace debug::lua
