#pragma once

#include "cstl/RefObject.h"
#include "font3/FontData.h"

namespace font3 {

/// Font data that owns its arrays, in the default pool, and lives as long as a font refers to it.
class RuntimeFontData : public cstl::RefObject, public FontData {
public:
    /// Blank glyphs, to be filled in before `prepare`.
    RuntimeFontData(std::string_view fontName, uint32_t glyphCount);
    /// A deep copy; one without glyphs when memory runs out.
    explicit RuntimeFontData(FontData const& source);
    ~RuntimeFontData() override;

    /// False when memory ran out during construction.
    bool isComplete() const { return _isComplete; }

private:
    cstl::ArrayRuntime<uint16_t> _lookup;
    bool _isComplete;
};

} // namespace font3
