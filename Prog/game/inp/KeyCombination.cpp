/*
 * Builds a combination's readable name from its device's key names, joined with the separator; for
 * a keyboard, the codes in `modifierCodes` go first.
 */
#include "game/inp/KeyCombination.h"

namespace inp {
namespace {

constexpr int modifierCodes[] = {58, 69, 70, 72, 74, 77};

bool isModifier(int code) {
    return std::ranges::find(modifierCodes, code) != std::end(modifierCodes);
}

} // namespace

std::string KeyCombination::getName(char separator) const {
    if (codes.empty() || !device || !hasCombinations(type)) {
        return "???";
    }
    bool const isKeyboard = type == DeviceType::Keyboard;
    auto ordered = codes;
    if (isKeyboard) {
        // Stable, so both groups keep their stored order: {30, 70, 58} gives 70, 58, 30.
        std::ranges::stable_partition(ordered, isModifier);
    }
    std::string name;
    for (int const code : ordered) {
        if (code != 0 || !isKeyboard) {
            name += device->getKeyName(code);
            name += separator;
        }
    }
    // Drops the separator after the last name.
    if (!name.empty()) {
        name.pop_back();
    }
    return name;
}

} // namespace inp
