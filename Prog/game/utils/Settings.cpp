/*
 * Looks options up by name and checks their type before reading, so a missing or differently typed
 * option yields the default.
 */
#include "game/utils/Settings.h"

#include "ovs/Settings.h"

namespace utils {

std::string textSetting(char const* name) {
    ovssOPTION const* const option = _ovssFindOption(name, false);
    // An empty buffer is ruled out because its data may be null, from which no string can be
    // built.
    bool const holdsText = option && option->type == OVSS_TYPE_STRING && !option->bytes.empty();
    return holdsText ? option->bytes.data() : "";
}

int integerSetting(char const* name, int fallback) {
    ovssOPTION const* const option = _ovssFindOption(name, false);
    return option && option->type == OVSS_TYPE_INT ? option->intValue : fallback;
}

} // namespace utils
