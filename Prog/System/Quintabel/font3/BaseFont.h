#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/TypeId.h"
#include "cstl/WeakHandle.h"
#include "font3/BaseGlyph.h"
#include "font3/NativeResolution.h"
#include "gfx/rhw/Viewport.h"

namespace gfx::tex {
class Texture;
}

namespace font3 {

/// One user's font, at that user's size. `FontLibrary` makes it and takes it back. All metrics are in font
/// pixels: multiply them by `totalScale()`.
class BaseFont : public cstl::ExclusiveBidirectionalList<BaseFont>::Item,
                 public cstl::HandleTarget<BaseFont> {
public:
    BaseFont(BaseFont const&) = delete;
    BaseFont& operator=(BaseFont const&) = delete;
    virtual ~BaseFont() = default;

    virtual rtti::TypeId getTypeId() const = 0;
    virtual NativeResolution const& getNativeResolution() const = 0;
    /// The advance of a space, and of a character that has no glyph.
    virtual float getWordSpace() const = 0;
    virtual float getLetterSpace() const = 0;
    virtual float getLineSpace() const = 0;
    virtual float getMaxGlyphWidth() const = 0;
    virtual float getAscent() const = 0;
    virtual float getDescent() const = 0;
    virtual gfx::tex::Texture* getTexture() const = 0;

    /// Null when the font has none for the code. Hold a `FontLock` while using it; the next call may reuse
    /// it.
    virtual BaseGlyph const* getGlyph(uint32_t code) const = 0;
    /// `previous` is null or a glyph of this font.
    virtual float getKerning(BaseGlyph const* previous, uint32_t code) const = 0;
    /// Changes whenever a glyph that was handed out has lost its place in the texture.
    virtual uint32_t getGlyphEpoch() const { return 0; }

    /// The size that the font's user has chosen.
    float userScale() const { return _userScale; }
    /// From the native resolution to the viewport.
    float screenScale() const { return _screenScale; }
    float totalScale() const { return _screenScale * _userScale; }

    void setUserScale(float scale);
    /// Fits the native resolution into the viewport. Without a side that both have, the scale stays.
    void updateScreenScale(gfx::rhw::Viewport const& viewport);

protected:
    BaseFont() = default;

private:
    float _userScale = 1;
    float _screenScale = 1;
};

} // namespace font3
