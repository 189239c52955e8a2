/*
 * Builds a texture in the memory that the caller supplies, and takes it down there again.
 */
#include "gfx/tex/TextureItem.h"

#include "datacompile/ext/sbf2/InPlace.h"
#include "gfx/LogChannel.h"
#include "gfx/tex/Texture.h"
#include "ovs/Log.h"

namespace gfx::tex {

Texture* TextureItem::load(uint32_t storedVersion, std::span<std::byte> memory, fs::FILE_STREAM& reader) {
    // Older and newer versions are both refused, as the image is used in place, without
    // conversion.
    if (storedVersion != version) {
        OVS_LOG_ERROR(logChannel) << "Version mismatch: " << storedVersion << ", expected " << version;
        return nullptr;
    }
    return datacompile::ext::sbf2::loadInPlace<Texture>(nullptr, memory, reader);
}

void TextureItem::destroy(std::span<std::byte> memory, fs::FILE_STREAM& reader) {
    datacompile::ext::sbf2::destroyInPlace(memory, reader);
}

} // namespace gfx::tex
