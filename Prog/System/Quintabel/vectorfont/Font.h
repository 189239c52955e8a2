#pragma once

#include "cstl/RefObject.h"
#include "gfx/Color.h"
#include "gfx/ResourceUnloader.h"
#include "vectorfont/GlyphCache.h"
#include "vectorfont/Manager.h"

#include <atomic>
#include <optional>

namespace gfx::tex {
class Texture;
}

namespace vectorfont {

namespace detail {
class FsAsyncStream;
}

/// One TrueType face at one size. A glyph is rasterised when it is first asked for, into a cell of the font's
/// texture, with a transparent pixel on each of its sides. The `font3::FontLock` guards face and cache.
class Font final : public cstl::RefObject, private gfx::IUnloadableResource {
public:
    /// FreeType counts sizes in 64ths.
    static constexpr int unitsPerPixel = 64;

    /// Needs the manager. `charSize` is in 64ths of a point. Null, with an error logged, on failure.
    static cstl::RefPtr<Font> create(char const* path, uint32_t charSize, uint32_t hres, uint32_t vres,
                                     uint32_t textureSize);
    ~Font() override;

    /// Valid until the next call. A glyph that FreeType cannot load is empty; null means that memory has run
    /// out.
    Glyph const* getGlyph(uint16_t code);
    /// Changes whenever glyphs have lost their place in the texture.
    uint32_t getGlyphEpoch();

    /// In pixels.
    uint32_t getAscent() const { return _ascent; }
    uint32_t getDescent() const { return _descent; }
    gfx::tex::Texture* getTexture() const { return _resources.texture.get(); }

private:
    struct FaceDeleter {
        void operator()(FT_FaceRec_* face) const;
    };
    struct TextureDeleter {
        void operator()(gfx::tex::Texture* texture) const;
    };

    /// What `create` gathers before there is a font.
    struct Resources {
        mem::Owned<detail::FsAsyncStream> stream;
        std::unique_ptr<FT_FaceRec_, FaceDeleter> face;
        std::unique_ptr<gfx::tex::Texture, TextureDeleter> texture;
        uint32_t cellWidth = 0;
        uint32_t cellHeight = 0;
    };

    /// A glyph on its way into the texture.
    struct Picture {
        uint32_t width = 0;
        uint32_t height = 0;
        cstl::ArrayPooled<gfx::Argb> pixels;
    };

    static bool _openFace(Resources& resources, char const* path, uint32_t charSize, uint32_t hres,
                          uint32_t vres);
    static bool _createTexture(Resources& resources, char const* path, uint32_t textureSize);
    explicit Font(Resources resources);

    void destroy() override;
    int unload() override;
    int reload() override;

    void _forgetLostGlyphs();
    /// A picture without pixels when FreeType cannot load the glyph, and none when memory has run out. Both
    /// are logged.
    std::optional<Picture> _drawGlyph(uint16_t code);
    /// Uploads the glyph that was drawn last.
    Glyph _placeGlyph(Picture& picture, uint32_t cellIndex);

    crt::ComponentUse<Manager> _manager;
    Resources _resources;
    uint32_t _ascent;
    uint32_t _descent;
    uint32_t _columns;
    GlyphCache _cache;
    /// How often glyphs have been asked for; and those up to which none waits in the HUD renderer's batch any
    /// more, so that not each new glyph has to interrupt the batch and wait for the driver. Texts that replay
    /// their quads have asked for them since the epoch last changed, and so since the last interruption.
    uint64_t _useCount = 0;
    uint64_t _drawnUses = 0;
    /// The unloader calls with its own lock held, so it only leaves this mark.
    std::atomic<bool> _hasLostTexels = false;
};

} // namespace vectorfont
