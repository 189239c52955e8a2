#include "game/reloader/ScriptReloader.h"

#include "ovs/Log.h"
#include "ovs/Settings.h"

namespace lua {
namespace {

constexpr char const* logModule = "Lua";

void reportHeapSetting() {
    int heapBytes = defaultHeapBytes;
    if (!ovssReadInt(nullptr, "LuaMemoryHeapSize", &heapBytes)) {
        OVS_LOG_REPORT(logModule) << "LuaMemoryHeapSize variable not found, using default lua heap size";
    }
    OVS_LOG_REPORT(logModule) << "Lua heap size set: " << static_cast<unsigned>(heapBytes);
}

} // namespace

ScriptReloader::ScriptReloader() {
    reportHeapSetting();
}

void ScriptReloader::update(float) {
    if (std::exchange(_pending, false)) {
        reloadEvent.emit();
    }
}

} // namespace lua
