#pragma once

#include "font3/BaseFontProvider.h"
#include "font3/FontData.h"
#include "sbf2/ext/DatacompileMultiImporter.h"

namespace font3 {

/// Provides the bitmap fonts that resource bundles hold, by the name in their data and in any case. The game
/// doesn't make one. UI thread only.
///
/// A bundle's entry cannot refer to a file, so its font comes without a texture and draws plain boxes. A
/// subclass supplies one in `_onLoaded`: it sets the data's `texture` and calls `prepare` again.
class Sbf2FontProvider : public BaseFontProvider, public sbf2::ext::DatacompileMultiImporter<FontData, 256> {
public:
    static constexpr char const* typeName = "Font3";
    static constexpr uint32_t contentVersion = 20;

    Sbf2FontProvider() : DatacompileMultiImporter(typeName, contentVersion) {}
    ~Sbf2FontProvider() override;

    BaseFont* createFont(char const* name, FontLibrary::Configuration const& library) override;

private:
    /// Fonts that are still made from the data are reported, and go on with a copy.
    void _onUnloading(FontData const& data) override;
};

} // namespace font3
