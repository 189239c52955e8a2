#pragma once

#include "font3/OwnedFont.h"
#include "gmd/Mixins.h"
#include "gmd/Primitive.h"
#include "mem/PoolArray.h"

namespace gmd {

/// A label whose first baseline starts where a point of the world is on the screen. Its size is the scale of
/// its font, which at first is the default one.
class Mark final : public PrimitiveBase<Mark>,
                   public PrimitiveColorMixin<Mark>,
                   public PrimitivePointSize3dMixin<Mark> {
public:
    static constexpr int maxLines = 8;

    Mark() { font(nullptr); }
    explicit Mark(DummyTag) {}

    /// Copies the text, of which the first `maxLines` lines are shown. Null clears it.
    Mark* text(char const* text);
    /// Null is the default font. A font that can't be made is logged, and the old one stays.
    Mark* font(char const* name);
    Mark* scale(float scale) { return size(scale); }

    void draw(cam::Camera* camera) override;

private:
    font3::OwnedFont _font;
    /// Without a terminator.
    mem::PoolArray<char> _text;
};

} // namespace gmd
