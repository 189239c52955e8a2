/*
 * Makes the event for one keyboard key, with a higher threshold for the press than for the
 * release.
 */
#include "game/dmenu/MenuInput.h"

#include "game/inp/events/KeyEvents.h"

namespace dmenu {

inp::EVENT* createKeyEvent(inp::EVENT_GROUP& group, int code) {
    constexpr float pressThreshold = 0.4f;
    constexpr float releaseThreshold = 0.15f;
    return new inp::EVENT_KEY(&group, inp::DeviceType::Keyboard, code, pressThreshold, releaseThreshold);
}

} // namespace dmenu
