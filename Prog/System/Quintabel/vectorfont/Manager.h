#pragma once

#include "crt/Component.h"
#include "cstl/RefPtr.h"
#include "mem/Owned.h"
#include "vectorfont/FreeTypeHandles.h"

namespace gfx::tex {
class CommonTexture;
}
namespace rend {
class FastHUDRenderer;
}

namespace vectorfont {

class Font;
class FreeTypeMemoryManager;

struct ManagerConfiguration {
    /// For the fonts, their glyph caches and FreeType itself, on the UI thread and on the render thread.
    mem::PoolPtr pool = mem::defaultPool();
};

/// Owns the FreeType library, which reads TrueType outlines and nothing else. It runs until its last font has
/// gone. UI thread only.
class Manager final : public crt::ConfigurableComponent<Manager, ManagerConfiguration> {
public:
    static constexpr char const* componentName = "Manager";
    /// The side of each font's glyph texture.
    static constexpr uint32_t textureSize = 1024;

    /// The size is in points and the resolutions in dots per inch, where 0 means 72. Null, with an error
    /// logged, on failure.
    cstl::RefPtr<Font> createFont(char const* path, float size, uint32_t hres, uint32_t vres);

    mem::PoolPtr const& pool() const { return _pool; }
    FT_LibraryRec_* library() const { return _library; }

private:
    friend Component;

    explicit Manager(crt::InitStatus& status);
    ~Manager();

    mem::PoolPtr const _pool;
    crt::ComponentUse<gfx::tex::CommonTexture> _textures;
    crt::ComponentUse<rend::FastHUDRenderer> _hud;
    mem::Owned<FreeTypeMemoryManager> _memory;
    FT_LibraryRec_* _library = nullptr;
};

} // namespace vectorfont
