#include "game/reloader/ScriptReloader.h"

#include "game/inp/events/EdgeEvents.h"
#include "game/inp/events/KeyEvents.h"
#include "ovs/Log.h"
#include "ovs/Settings.h"

namespace lua {
namespace {

constexpr char const* logChannel = "Lua";

constexpr size_t eventCapacity = 100;

void reportHeapSetting() {
    int heapBytes = defaultHeapBytes;
    if (!ovssReadInt(nullptr, "LuaMemoryHeapSize", &heapBytes)) {
        OVS_LOG_REPORT(logChannel) << "LuaMemoryHeapSize variable not found, using default lua heap size";
    }
    OVS_LOG_REPORT(logChannel) << "Lua heap size set: " << static_cast<unsigned>(heapBytes);
}

} // namespace

ScriptReloader::ScriptReloader() : _events(inp::Manager::instance(), eventCapacity) {
    reportHeapSetting();
    auto* const key = inp::createKeyEvent(_events, reloadKey);
    _trigger = new inp::EVENT_SINGLE_FRONT(&_events, key);
}

void ScriptReloader::update(float elapsed) {
    _events.update(elapsed);
    // Read in every frame, or a press that coincides with a request would count again in the next one.
    bool const isPressed = _trigger->refresh();
    if (std::exchange(_pending, false) || isPressed) {
        reloadEvent.emit();
    }
}

} // namespace lua
