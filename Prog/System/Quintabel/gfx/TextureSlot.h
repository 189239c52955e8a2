#pragma once

#include "cstl/WeakHandle.h"
#include "datamng/ExtPtr.h"

namespace gfx {

namespace tex {
class Texture;
}

/// One texture of a material. It keeps a texture's file loaded, and notices when any other texture is
/// destroyed.
class TextureSlot {
public:
    TextureSlot() = default;
    explicit TextureSlot(datacompile::Input& in);

    void set(tex::Texture* texture);
    void set(datamng::ExtPointerData const& reference);

    /// Null while the file isn't loaded, or when it holds no texture.
    tex::Texture* get() const;

    /// Image hook.
    void _Destructor() { _texture = nullptr; }

    /// The only stored field. Change it through `set`.
    datamng::ExtPtr<tex::Texture> file;

private:
    mutable cstl::WeakPtr<tex::Texture> _texture;
};

} // namespace gfx
