/*
 * Creates textures from content providers and owns them until they are destroyed. The public ways
 * of making a texture differ in the provider they wrap, and all end in `createTexture`. Registered
 * as one resource, the object passes `unload` and `reload` on to its whole list. A lock guards
 * that list, since it may change while another thread walks it.
 */
#include "gfx/tex/CommonTexture.h"

#include "gfx/LogChannel.h"
#include "ovs/Log.h"

#include <algorithm>

namespace gfx::tex {
namespace {

class FilledContent final : public ContentProvider {
public:
    explicit FilledContent(Argb color) : _color(color) {}

    void fill(std::span<Argb> texels) const override { std::ranges::fill(texels, _color); }

private:
    Argb _color;
};

// Keeps the pointer without copying, so the array must live as long as `fill` may be called, and
// hold at least as many texels as the span.
class BorrowedContent final : public ContentProvider {
public:
    explicit BorrowedContent(Argb const* texels) : _texels(texels) {}

    void fill(std::span<Argb> texels) const override { std::copy_n(_texels, texels.size(), texels.begin()); }

private:
    Argb const* _texels;
};

} // namespace

// Both textures are made through `createTexture`, so the list and the lock must be declared before
// these two members.
CommonTexture::CommonTexture()
    : _white(createFilledTexture(1, 1, opaqueWhite, "whiteTex")),
      _black(createFilledTexture(1, 1, opaqueBlack, "blackTex")) {
    ResourceUnloader::addResource(this);
}

CommonTexture::~CommonTexture() {
    ResourceUnloader::removeResource(this);
}

Texture* CommonTexture::createTexture(uint32_t width, uint32_t height, cstl::RefPtr<ContentProvider> content,
                                      char const* name) {
    if (!Texture::isPossibleSize(width, height)) {
        OVS_LOG_ERROR(logChannel) << "cannot create texture " << name << " of " << width << 'x' << height;
        return nullptr;
    }
    auto texture = std::make_unique<RuntimeTexture>(width, height, name, std::move(content));
    // Loads the texture before it joins the list, so the lock is not held during the upload.
    texture->reload();
    thread::ScopedLock const guard(_lock);
    // The pointer is to the texture itself, not to its place in the list, so it stays valid as the
    // list grows.
    return _textures.emplace_back(std::move(texture)).get();
}

Texture* CommonTexture::createFilledTexture(uint32_t width, uint32_t height, Argb color, char const* name) {
    return createTexture(width, height, new FilledContent(color), name);
}

Texture* CommonTexture::createTextureFromData(uint32_t width, uint32_t height, Argb const* texels,
                                              char const* name) {
    return createTexture(width, height, new BorrowedContent(texels), name);
}

void CommonTexture::destroyTexture(Texture* texture) {
    // The two shared textures stay, whoever asks. A null or unknown pointer matches nothing in the
    // list and changes nothing.
    if (texture != _white && texture != _black) {
        thread::ScopedLock const guard(_lock);
        std::erase_if(_textures, [texture](auto const& own) { return own.get() == texture; });
    }
}

int CommonTexture::unload() {
    thread::ScopedLock const guard(_lock);
    for (auto const& texture : _textures) {
        texture->unload();
    }
    return 0;
}

int CommonTexture::reload() {
    thread::ScopedLock const guard(_lock);
    for (auto const& texture : _textures) {
        texture->reload();
    }
    return 0;
}

} // namespace gfx::tex
