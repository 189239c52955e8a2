#pragma once

#include "font3/FontLock.h"
#include "font3/NativeResolution.h"
#include "vectorfont/Font.h"

#include <string>

namespace vectorfont {

/// A face under the name by which texts ask for it, with the spacings that scripts give it. It lives until it
/// is unloaded and its last font has gone. A change shows in each text from its next layout on.
class VectorFontData final : public cstl::RefObject {
public:
    /// It must have been made in `pool`.
    VectorFontData(std::string name, cstl::RefPtr<Font> font, mem::PoolPtr pool)
        : _name(std::move(name)), _font(std::move(font)), _pool(std::move(pool)) {}

    std::string const& name() const { return _name; }
    Font& font() const { return *_font; }

    font3::NativeResolution const& nativeResolution() const { return _nativeResolution; }
    /// In font pixels; all start at 0.
    float wordSpacePt() const { return _wordSpacePt; }
    float letterSpacePt() const { return _letterSpacePt; }
    float lineSpacePt() const { return _lineSpacePt; }

    // UI thread only. The resolution counts for the fonts made from now on.
    VectorFontData& setNativeResolutionWidth(int width) { return _set(_nativeResolution.width, width); }
    VectorFontData& setNativeResolutionHeight(int height) { return _set(_nativeResolution.height, height); }
    VectorFontData& setWordSpacePt(float space) { return _set(_wordSpacePt, space); }
    VectorFontData& setLetterSpacePt(float space) { return _set(_letterSpacePt, space); }
    VectorFontData& setLineSpacePt(float space) { return _set(_lineSpacePt, space); }

private:
    void destroy() override { mem::destroy(_pool, this); }

    template <class Field, class Value>
    VectorFontData& _set(Field& field, Value value) {
        font3::FontLock const lock;
        field = static_cast<Field>(value);
        return *this;
    }

    std::string const _name;
    cstl::RefPtr<Font> const _font;
    mem::PoolPtr const _pool;
    font3::NativeResolution _nativeResolution = {};
    float _wordSpacePt = 0;
    float _letterSpacePt = 0;
    float _lineSpacePt = 0;
};

} // namespace vectorfont
