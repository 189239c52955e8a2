/*
 * Owns the shared texture and turns cells into texture coordinates, while the cell data decides
 * which picture goes where.
 */
#include "game/avatar/FixedSizeImageCache.h"

namespace avatar {
namespace {

constexpr float insetTexels = 0.5f;

float textureCoordinate(uint32_t texel, float offset) {
    return (static_cast<float>(texel) + offset) / FixedSizeImageCache::textureSide;
}

} // namespace

FixedSizeImageCache::FixedSizeImageCache(std::shared_ptr<FixedSizeImageProvider> provider,
                                         mem::PoolPtr const& pool)
    : _texture(_textures->createFilledTexture(textureSide, textureSide, 0, "FixedSizeImageCacheTexture")),
      _cellWidth(provider->width),
      _cellHeight(provider->height) {
    if (_texture) {
        _data = std::make_unique<detail::FixedSizeImageCacheData>(pool, std::move(provider), *_texture);
    }
    gfx::ResourceUnloader::addResource(this);
}

FixedSizeImageCache::~FixedSizeImageCache() {
    gfx::ResourceUnloader::removeResource(this);
    // The cell data refers to the texture, and its destructor waits for the thread, so it has to
    // go first.
    _data.reset();
    _textures->destroyTexture(_texture);
}

Rect FixedSizeImageCache::getRect(char const* key) {
    detail::Cell const* const cell = _data ? _data->getCell(key) : nullptr;
    if (!cell) {
        return {};
    }
    // A 50 texel wide cell at x 50 spans 50.5 to 99.5 texels, which are divided by 1024.
    return {textureCoordinate(cell->x, insetTexels), textureCoordinate(cell->y, insetTexels),
            textureCoordinate(cell->x + _cellWidth, -insetTexels),
            textureCoordinate(cell->y + _cellHeight, -insetTexels)};
}

int FixedSizeImageCache::unload() {
    // Forgotten pictures are fetched again when `getRect` next asks for them.
    if (_data) {
        _data->reset();
    }
    return 0;
}

} // namespace avatar
