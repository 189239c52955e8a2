#pragma once

#include "font3/BaseFontProvider.h"
#include "vectorfont/VectorFontData.h"

#include <map>

namespace vectorfont {

/// Provides the TrueType fonts that have been loaded under a name. UI thread only.
class VectorFontProvider final : public crt::Component<VectorFontProvider>, public font3::BaseFontProvider {
public:
    static constexpr char const* componentName = "VectorFontProvider";

    /// The size is in points and the resolutions in dots per inch. A name that is taken gives its data as it
    /// is, with a warning. Null, with an error logged, on failure.
    VectorFontData* loadFontData(char const* name, char const* path, float size, uint32_t hres,
                                 uint32_t vres);
    /// Fonts that are still made from the data are reported, and keep it until they are destroyed.
    void unloadFontData(char const* name);

    font3::BaseFont* createFont(char const* name, font3::FontLibrary::Configuration const& library) override;

private:
    friend Component;

    VectorFontProvider() = default;
    ~VectorFontProvider();

    VectorFontData* _find(char const* name) const;
    cstl::RefPtr<VectorFontData> _load(char const* name, char const* path, float size, uint32_t hres,
                                       uint32_t vres);

    crt::ComponentUse<Manager> _manager;
    /// A key lies in its value.
    std::map<std::string_view, cstl::RefPtr<VectorFontData>> _data;
};

} // namespace vectorfont
