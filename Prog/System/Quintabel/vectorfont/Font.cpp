/*
 * Draws characters of a font file with FreeType and keeps them in equal cells of one texture.
 * `create` collects the stream, face and texture, and builds a Font only if all succeed.
 * `getGlyph` answers from the cache, or else draws the glyph in memory, takes a cell and uploads
 * the picture to it. The face's single glyph slot carries the metrics from `_drawGlyph` to
 * `_placeGlyph`, so no other glyph may be loaded between them. When the texels are lost, a flag
 * makes the next lookup clear the cache.
 */
#include "vectorfont/Font.h"

#include "font3/FontLock.h"
#include "gfx/tex/CommonTexture.h"
#include "gfx/tex/Texture.h"
#include "gfx/tex/ios/Texture.h"
#include "ovs/Log.h"
#include "vectorfont/LogChannel.h"
#include "vectorfont/detail/FsAsyncStream.h"

#include FT_FREETYPE_H

#define LOG_GLYPH_ERROR(code)                                                                                \
    OVS_LOG_ERROR(fontLogChannel) << '[' << static_cast<void const*>(this) << "] _renderGlyph("              \
                                  << unsigned{code} << ") failed: "
#define LOG_CREATION_ERROR(path) OVS_LOG_ERROR(fontLogChannel) << "Could not create font [" << (path) << "]: "

namespace vectorfont {
namespace {

/// The transparent pixels on each side of a glyph.
constexpr uint32_t margin = 1;

// Rounds toward zero, so a bearing of less than one pixel to either side becomes 0.
int32_t toPixels(FT_Pos units) {
    return static_cast<int32_t>(units / Font::unitsPerPixel);
}

// `FT_MulFix` takes a 16.16 scale: 2048 font units at 0x8000, which is one half, give 1024. A
// negative result becomes 0 here, where the cast alone would make it a huge number.
uint32_t scaledPixels(FT_Long fontUnits, FT_Fixed scale) {
    return static_cast<uint32_t>(std::max(toPixels(FT_MulFix(fontUnits, scale)), 0));
}

/// Leaves a bitmap of one byte for each pixel in the face's slot.
FT_Error loadCoverage(FT_Face face, uint16_t code) {
    FT_Error const error = FT_Load_Char(face, code, FT_LOAD_RENDER);
    if (!error && face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) {
        // The file has a ready bitmap of another depth for this size.
        return FT_Load_Char(face, code, FT_LOAD_RENDER | FT_LOAD_NO_BITMAP);
    }
    return error;
}

} // namespace

void Font::FaceDeleter::operator()(FT_Face face) const {
    void const* const address = face;
    if (FT_Error const error = FT_Done_Face(face)) {
        OVS_LOG_ERROR(fontLogChannel) << '[' << address << "] FT_Done_Face() failed with error " << error;
    }
}

void Font::TextureDeleter::operator()(gfx::tex::Texture* texture) const {
    gfx::tex::CommonTexture::instance()->destroyTexture(texture);
}

cstl::RefPtr<Font> Font::create(char const* path, uint32_t charSize, uint32_t hres, uint32_t vres,
                                uint32_t textureSize) {
    // Held throughout, because FreeType doesn't allow two threads to open or close faces of one
    // library at the same time.
    font3::FontLock const lock;
    Resources resources;
    if (!_openFace(resources, path, charSize, hres, vres) || !_createTexture(resources, path, textureSize)) {
        return nullptr;
    }
    mem::PoolPtr const& pool = Manager::instance()->pool();
    // If the pool is full this gives null without running the constructor, so `resources` still
    // owns everything and releases it on return.
    Font* const font = new (std::nothrow, mem::callSite(), pool, alignof(Font)) Font(std::move(resources));
    if (font) {
        OVS_LOG_REPORT(fontLogChannel) << "Created font [" << static_cast<void const*>(font)
                                       << "] from path [" << path << "] with size [" << charSize << ']';
    }
    return font;
}

bool Font::_openFace(Resources& resources, char const* path, uint32_t charSize, uint32_t hres,
                     uint32_t vres) {
    Manager const& manager = *Manager::instance();
    // With its blocks, only half as many fonts would fit into the pool that all texts share.
    resources.stream = detail::FsAsyncStream::create(path, mem::defaultPool());
    if (!resources.stream) {
        LOG_CREATION_ERROR(path) << "detail::FsAsyncStream::create() failed for: " << path;
        return false;
    }

    FT_Open_Args arguments{};
    arguments.flags = FT_OPEN_STREAM;
    // FreeType goes on reading from the stream when glyphs are loaded later, so it has to outlive
    // the face.
    arguments.stream = resources.stream.get();
    FT_Face face = nullptr;
    if (FT_Error const error = FT_Open_Face(manager.library(), &arguments, 0, &face)) {
        LOG_CREATION_ERROR(path) << "FT_New_Face() failed with error " << error;
        return false;
    }
    // Handed over at once, so that the face is also closed if setting the size fails.
    resources.face.reset(face);

    // The size is in 64ths of a point, so 12 points are 768. The cap keeps it from turning
    // negative where the signed FreeType type has 32 bits.
    auto const height = static_cast<FT_F26Dot6>(std::min<uint32_t>(charSize, INT32_MAX));
    // A width of 0 means the same as the height.
    if (FT_Error const error = FT_Set_Char_Size(face, 0, height, hres, vres)) {
        LOG_CREATION_ERROR(path) << "FT_Set_Char_Size() failed with error " << error;
        return false;
    }
    return true;
}

bool Font::_createTexture(Resources& resources, char const* path, uint32_t textureSize) {
    FT_BBox const& box = resources.face->bbox;
    FT_Size_Metrics const& metrics = resources.face->size->metrics;
    // The box is meant to enclose every glyph of the font, so one cell size serves them all and
    // any cell can be reused for any character. A box of 20 pixels gives a cell of 22. The margins
    // also keep the size above zero, by which the constructor divides.
    resources.cellWidth = scaledPixels(box.xMax - box.xMin, metrics.x_scale) + 2 * margin;
    resources.cellHeight = scaledPixels(box.yMax - box.yMin, metrics.y_scale) + 2 * margin;
    // Ensures that at least one cell fits, since `_placeGlyph` divides by the number of columns.
    if (resources.cellWidth > textureSize || resources.cellHeight > textureSize) {
        LOG_CREATION_ERROR(path) << "pixel size [" << resources.cellWidth << "][" << resources.cellHeight
                                 << "] is too big to fit in texture [" << textureSize << "][" << textureSize
                                 << ']';
        return false;
    }

    constexpr gfx::Argb transparent = 0;
    resources.texture.reset(gfx::tex::CommonTexture::instance()->createFilledTexture(
        textureSize, textureSize, transparent, "VectorFontTexture"));
    if (!resources.texture) {
        LOG_CREATION_ERROR(path) << "createMonotoneTexture() failed";
        return false;
    }
    return true;
}

// The initialisers after the first read `_resources`, as the parameter has been moved from.
// FreeType's descender is normally negative, hence the minus sign. A texture of 512 by 512 with
// cells of 22 by 30 has 23 columns and 17 rows, so the cache gets 391 cells.
Font::Font(Resources resources)
    : _resources(std::move(resources)),
      _ascent(scaledPixels(_resources.face->ascender, _resources.face->size->metrics.y_scale) + margin),
      _descent(scaledPixels(-_resources.face->descender, _resources.face->size->metrics.y_scale) + margin),
      _columns(getTexture()->getWidth() / _resources.cellWidth),
      _cache(_columns * (getTexture()->getHeight() / _resources.cellHeight), _manager->pool()) {
    gfx::ResourceUnloader::addResource(this);
}

Font::~Font() {
    // Done first, so that the font is off the list before its members are destroyed.
    gfx::ResourceUnloader::removeResource(this);
    OVS_LOG_REPORT(fontLogChannel) << '[' << static_cast<void const*>(this) << "] Font destroyed!";
}

void Font::destroy() {
    // Covers the destructor too, which closes the face in the library that other fonts share.
    font3::FontLock const lock;
    mem::destroy(_manager->pool(), this);
}

int Font::unload() {
    // Only a flag, because this runs without the FontLock and another thread may be using the
    // cache. `_forgetLostGlyphs` does the clearing under the lock.
    _hasLostTexels = true;
    return 0;
}

int Font::reload() {
    // Glyphs that were asked for in the background had no texture to go to.
    _hasLostTexels = true;
    return 0;
}

void Font::_forgetLostGlyphs() {
    // The relaxed load keeps the usual case cheap. The flag is taken before the cache is cleared,
    // so a loss reported meanwhile sets it again and isn't missed.
    if (_hasLostTexels.load(std::memory_order_relaxed) && _hasLostTexels.exchange(false)) {
        _cache.clear();
    }
}

uint32_t Font::getGlyphEpoch() {
    font3::FontLock const lock;
    _forgetLostGlyphs();
    return _cache.epoch();
}

// The result points into a cache cell, so it holds only until that cell is reused or the cache is
// cleared. It is null when there is no memory for the picture or no cell to be had.
Glyph const* Font::getGlyph(uint16_t code) {
    font3::FontLock const lock;
    _forgetLostGlyphs();
    if (GlyphCache::Cell* const cell = _cache.find(code)) {
        cell->lastUse = ++_useCount;
        return &cell->glyph;
    }

    // Drawn before it takes a cell, which may cost another glyph its own.
    std::optional<Picture> picture = _drawGlyph(code);
    if (!picture) {
        return nullptr;
    }
    GlyphCache::Cell* const cell = _cache.take(code);
    if (!cell) {
        return nullptr;
    }
    // Text that was queued but not yet drawn may still need the cell's old texels, so it is
    // flushed before they are overwritten. With `_drawnUses` at 100, a cell last used at 120
    // causes a flush; if the count is 150 by then, cells used up to 150 need no other.
    if (cell->lastUse > _drawnUses && lock.flushPendingGlyphs()) {
        _drawnUses = _useCount;
    }
    cell->lastUse = ++_useCount;
    cell->glyph = picture->pixels.empty() ? Glyph() : _placeGlyph(*picture, cell->index);
    return &cell->glyph;
}

std::optional<Font::Picture> Font::_drawGlyph(uint16_t code) {
    if (FT_Error const error = loadCoverage(_resources.face.get(), code)) {
        LOG_GLYPH_ERROR(code) << "FT_Load_Char() failed with error " << error;
        // An empty picture makes `getGlyph` cache a blank glyph, so the failing load isn't
        // repeated and logged at every call. A lack of memory gives nullopt instead, which isn't
        // cached, so a later call tries again.
        return Picture();
    }

    // A cell's first row and column are never written. The picture reaches past the glyph's other two edges,
    // to wipe what filtering would pick up there of the cell's previous glyph.
    FT_Bitmap const& bitmap = _resources.face->glyph->bitmap;
    // A bitmap 10 pixels wide gives a picture of 12. In a cell of 22 the limit is 21, because the
    // picture starts one pixel inside the cell and must not reach into the next.
    uint32_t const width = std::min(bitmap.width + 2 * margin, _resources.cellWidth - margin);
    uint32_t const height = std::min(bitmap.rows + 2 * margin, _resources.cellHeight - margin);
    Picture picture{width, height, cstl::ArrayPooled<gfx::Argb>(_manager->pool())};
    if (!picture.pixels.setCapacity(width * height)) {
        LOG_GLYPH_ERROR(code) << "not enough memory";
        return std::nullopt;
    }
    picture.pixels.resize(width * height);

    constexpr gfx::Argb white = 0x00FFFFFF;
    // Bounded by the picture as well, so a bitmap larger than its cell is cut off.
    for (uint32_t y = 0; y < std::min(bitmap.rows, height); ++y) {
        for (uint32_t x = 0; x < std::min(bitmap.width, width); ++x) {
            // The pitch is a signed distance between rows and may exceed the width, so it can't be
            // replaced by it.
            gfx::Argb const coverage = bitmap.buffer[ptrdiff_t{bitmap.pitch} * static_cast<ptrdiff_t>(y) + x];
            // Coverage becomes the alpha, and the colour stays white: 0x80 gives 0x80FFFFFF.
            picture.pixels[y * width + x] = coverage << 24 | white;
        }
    }
    return picture;
}

Glyph Font::_placeGlyph(Picture& picture, uint32_t cellIndex) {
    // Cells are numbered row by row: with 23 columns of 22 by 30 pixels, cell 25 is in column 2 of
    // row 1, at x 44 and y 30.
    uint32_t const cellX = cellIndex % _columns * _resources.cellWidth;
    uint32_t const cellY = cellIndex / _columns * _resources.cellHeight;
    gfx::tex::ios::Texture::updateRegion(getTexture(), cellX + margin, cellY + margin, picture.width,
                                         picture.height, picture.pixels.data());

    FT_GlyphSlotRec const& slot = *_resources.face->glyph;
    auto const u = [this](uint32_t x) { return static_cast<float>(x) / getTexture()->getWidth(); };
    auto const v = [this](uint32_t y) { return static_cast<float>(y) / getTexture()->getHeight(); };
    // The rectangle starts at the cell's corner and includes the margin on both sides. A bitmap 10
    // pixels wide at x 44 spans 44 to 56, divided by the texture's width.
    return {{.u0 = u(cellX),
             .v0 = v(cellY),
             .u1 = u(cellX + slot.bitmap.width + 2 * margin),
             .v1 = v(cellY + slot.bitmap.rows + 2 * margin),
             .width = static_cast<uint32_t>(toPixels(slot.metrics.width)) + 2 * margin,
             .height = static_cast<uint32_t>(toPixels(slot.metrics.height)) + 2 * margin,
             .top = toPixels(slot.metrics.horiBearingY)},
            static_cast<float>(toPixels(slot.metrics.horiBearingX)),
            static_cast<float>(toPixels(slot.metrics.horiBearingY)),
            static_cast<float>(toPixels(slot.metrics.horiAdvance))};
}

} // namespace vectorfont
