/*
 * Looks a texture up by its name and reads the file only if that finds none. A fresh load goes to
 * the store, whose reference lets later lookups find it.
 */
#include "game/ap/textures/TextureStore.h"

#include "datamng/LoadFile.h"
#include "gfx/tex/Texture.h"
#include "ovs/Log.h"

namespace ap {

TextureRef loadTexture(char const* fileName) {
    TextureRef texture(fileName);
    if (texture.getChecked()) {
        return texture;
    }
    if (fileName) {
        texture = datamng::loadFile<gfx::tex::Texture>(fileName);
    }
    if (texture.isNull()) {
        OVS_LOG_ERROR("ap::Manager") << "Failed to load texture from file " << fileName;
    } else if (TextureStore* const store = TextureStore::instance()) {
        store->keep(texture);
    }
    return texture;
}

} // namespace ap
