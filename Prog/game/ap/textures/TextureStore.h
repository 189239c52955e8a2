#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/Singleton.h"
#include "datamng/ExtPtr.h"

namespace gfx::tex {
class Texture;
}

namespace ap {

using TextureRef = datamng::ExtPtr<gfx::tex::Texture>;

/// The texture of this file, loaded now unless it was already. Null, with an error logged, when that fails.
/// UI thread only.
TextureRef loadTexture(char const* fileName);

/// Keeps what `loadTexture` has loaded in memory, so that short-lived trails and billboards don't read their
/// file again and again. The action-point manager owns the instance; without one nothing is kept.
class TextureStore : public cstl::Singleton<TextureStore> {
public:
    void keep(TextureRef const& texture) { _textures.pushGrowing(texture); }
    void clear() { _textures.clear(); }

private:
    cstl::ArrayPooled<TextureRef> _textures;
};

} // namespace ap
