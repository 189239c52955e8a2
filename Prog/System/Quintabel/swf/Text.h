#pragma once

#include "cstl/ArrayRuntime.h"
#include "gfx/Color.h"
#include "swf/Charaster.h"

namespace swf {

class TextState;

/// A text field. Its `name` is also the text that it starts with; each instance has a `TextState` of its own.
class Text final : public Charaster {
public:
    static constexpr uint32_t stateSize = 48;

    explicit Text(datacompile::Input& in);

    uint32_t allocateState(uint32_t offset) override {
        return _allocateState(stateOffset, offset, stateSize);
    }
    void initState(StateBlock state) const override;
    void releaseState(StateBlock state) const override;
    void render(StateBlock state, RenderContext const& context) const override;
    Text* asText() override { return this; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<Text>; }

    /// Null when memory had run out.
    TextState* getState(StateBlock state) const { return state.at<TextState*>(stateOffset); }

    uint32_t reserved;
    /// The font's scale until the text is first drawn.
    float fontSize;
    uint32_t stateOffset;
    gfx::Argb color;
    /// `font3::Align` codes, which also say where the box lies around the text's position.
    uint32_t hAlign;
    uint32_t vAlign;
    /// Both may be null.
    char const* fontName;
    cstl::ArrayRuntime<float>* tabStops;
};
IMAGE_LAYOUT(Text, 40, (fontSize, 12), (stateOffset, 16), (color, 20), (hAlign, 24), (vAlign, 28),
             (fontName, 32), (tabStops, 36));

} // namespace swf
