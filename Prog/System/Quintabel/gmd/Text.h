#pragma once

#include "font3/OwnedFont.h"
#include "font3/TextFormatter.h"
#include "gmd/Mixins.h"
#include "gmd/Primitive.h"

struct r3dRECT;

namespace gmd {

/// A formatted text in a box on the screen. At first it is centred on the whole screen, in the default font,
/// and doesn't wrap. All positions and sizes are in unit screen coordinates.
class Text final : public PrimitiveBase<Text>, public PrimitiveColorMixin<Text> {
public:
    /// In UTF-16 units, with the terminator.
    static constexpr size_t textCapacity = 512;

    explicit Text(char const* initialText = nullptr);
    explicit Text(DummyTag);

    /// From UTF-8, cut to the capacity. Null clears the text.
    Text* text(char const* text);
    Text* textw(utils::Utf16 const* text);
    /// Null is the default font. A font that can't be made is logged, and the old one stays.
    Text* font(char const* name);
    /// Belongs to the font: a new one starts at 1.
    Text* scale(float scale);
    /// Takes the codes of `font3::Align`.
    Text* align(int horizontal, int vertical);
    Text* wrap(bool wraps);
    Text* rect(float x1, float y1, float x2, float y2);
    /// Whether the box is outlined.
    Text* border(bool hasBorder);

    /// Of the laid-out lines; 0 without a font.
    float getWidth();
    float getHeight();
    /// The box. Ignores null.
    void getRectR3d(r3dRECT* box) const;

    void draw(cam::Camera* camera) override;

private:
    /// The way to the formatter for whatever may lay out, since the font may have gone with its library.
    font3::TextFormatter& _layout();

    font3::OwnedFont _font;
    font3::TextFormatter _formatter;
    bool _hasBorder = false;
    bool _hasDefaultFont = false;
};

} // namespace gmd
