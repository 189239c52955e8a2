/*
 * Holds a texture either through a counted file reference or through a weak handle to one that
 * someone else owns. Setting one kind clears the other, and `get` fills the handle from the file
 * when first asked.
 */
#include "gfx/TextureSlot.h"

#include "datacompile/AutoRegister.h"
#include "gfx/tex/Texture.h"

DATACOMPILE_REGISTER(gfx::TextureSlot);

namespace gfx {

TextureSlot::TextureSlot(datacompile::Input& in) : file(in) {
    IMAGE_LAYOUT(TextureSlot, 20, (file, 0));
    in.record(this);
}

void TextureSlot::set(tex::Texture* texture) {
    // Null gets past the comparison, because `get` also returns null for a file that is still
    // loading, and that reference must go too. Setting the texture already shown keeps its file
    // reference.
    if (!texture || texture != get()) {
        file.reset();
        _texture = texture;
    }
}

void TextureSlot::set(datamng::ExtPointerData const& reference) {
    // A direct pointer keeps nothing alive, so it is watched like any other.
    bool const isFile = reference.getFileName() != nullptr;
    _texture = isFile ? nullptr : static_cast<tex::Texture*>(reference.get());
    file = isFile ? datamng::ExtPtr<tex::Texture>(reference) : datamng::ExtPtr<tex::Texture>();
}

tex::Texture* TextureSlot::get() const {
    if (!_texture && !file.isNull()) {
        _texture = file.getChecked();
    }
    return _texture.get();
}

} // namespace gfx
