#pragma once

#include "crt/Component.h"
#include "cstl/RefPtr.h"
#include "font3/BaseFont.h"
#include "mem/Pool.h"

namespace gfx::tex {
class CommonTexture;
}
namespace rend {
class FastHUDRenderer;
}

namespace font3 {

class BaseFontProvider;
class DefaultFontData;

struct FontLibraryConfiguration {
    /// For fonts and laid-out texts. Both the UI thread and the render thread allocate from it.
    mem::PoolPtr pool = mem::defaultPool();
    bool buildDefaultFont = true;
    /// That of the default font.
    NativeResolution nativeResolution = {};
};

/// Makes fonts by name, through its providers, and keeps their screen scales in step with the viewport. It
/// owns each font until `destroyFont`. Fonts are made and destroyed on the UI thread.
class FontLibrary final : public crt::ConfigurableComponent<FontLibrary, FontLibraryConfiguration> {
public:
    static constexpr char const* componentName = "FontLibrary";

    static bool isInited() { return isActive(); }

    /// From the first provider that knows the name. Null, with an error logged, when none does.
    BaseFont* createFont(char const* name);
    /// The built-in font of the printable ASCII characters; null when it was not built.
    BaseFont* createDefaultFont();
    /// False for null and for a font that is not the library's.
    bool destroyFont(BaseFont* font);

    /// For the thread that draws, every frame.
    void setViewport(gfx::rhw::Viewport const& viewport);
    gfx::rhw::Viewport const& getViewport() const { return _viewport; }

    /// All living fonts. Hold a `FontLock` while walking them.
    cstl::ExclusiveBidirectionalList<BaseFont> const& fonts() const { return _fonts; }

private:
    friend Component;
    friend BaseFontProvider;

    FontLibrary();
    ~FontLibrary();

    BaseFont* _adopt(BaseFont& font);

    /// As it was at the start, so that fonts go back to the pool that they came from.
    Configuration const _settings;
    crt::ComponentUse<gfx::tex::CommonTexture> _textures;
    crt::ComponentUse<rend::FastHUDRenderer> _hud;
    cstl::ExclusiveBidirectionalList<BaseFontProvider> _providers;
    cstl::ExclusiveBidirectionalList<BaseFont> _fonts;
    cstl::RefPtr<DefaultFontData> _defaultData;
    gfx::rhw::Viewport _viewport;
};

} // namespace font3
