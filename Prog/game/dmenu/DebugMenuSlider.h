#pragma once

#include "game/dmenu/TextDebugMenuItem.h"

namespace dmenu {

/// Changes a variable in steps: by the left and right keys, or by a press on its outer quarters. After each
/// change its handlers get the command "<command>:<name>".
class DebugMenuSlider final : public DebugMenuCommand {
public:
    struct Range {
        float minValue;
        float maxValue;
        float step;
    };

    /// The variable outlives the slider. Without one the slider changes nothing.
    DebugMenuSlider(char const* name, float* boundValue, Range range, char const* command,
                    DebugMenuHandler* handler, font3::BaseFont* font = nullptr);

    float getValue() const { return _boundValue ? *_boundValue : 0; }
    /// Limits it to the range.
    void setValue(float value);

    bool handleInput(MenuInput const& input) override;
    void activate() override {}

private:
    void _updateLabel();

    Range const _range;
    float* const _boundValue;
    cstl::StringDC<char> const _name;
};

} // namespace dmenu
