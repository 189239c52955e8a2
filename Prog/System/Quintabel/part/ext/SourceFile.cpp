/*
 * Reads source files and textures for the loaders and keeps their strings in the library's pool. A
 * file or texture that can't be had is logged here, while a failed copy just gives null. What
 * copyToPool returns must go back through freeInPool while getPool still gives the same pool.
 */
#include "part/ext/SourceFile.h"

#include "cstl/ByteReader.h"
#include "datamng/LoadFile.h"
#include "fs/async/FileHandle.h"
#include "gfx/tex/Texture.h"
#include "gfx/tex/TextureFiles.h"
#include "mem/New.h"
#include "part/ext/Config.h"
#include "part/ext/LogChannel.h"

namespace part::ext {

std::optional<std::string> readSourceFile(std::string const& path) {
    if (auto const bytes = fs::async::readWholeFile(path.c_str())) {
        return std::string(cstl::asText(*bytes));
    }
    // Opened only to tell a file that can't be read from one that isn't there.
    if (fs::async::FileHandle(path.c_str())) {
        OVS_LOG_ERROR(logChannel) << "failed to read";
    } else {
        OVS_LOG_ERROR(logChannel) << "cannot find file: " << path;
    }
    return std::nullopt;
}

datamng::ExtPtr<gfx::tex::Texture> loadTexture(std::string_view name) {
    std::string const path = gfx::tex::texturePath(name);
    auto const texture = datamng::loadFile<gfx::tex::Texture>(path.c_str());
    if (texture.isNull()) {
        OVS_LOG_ERROR(logChannel) << "cannot load texture: " << path;
    }
    return texture;
}

char const* copyToPool(std::string_view text) {
    // One more than the text, for the terminator: "fire" takes 5 characters.
    char* const copy = mem::createArray<char>(Config::getPool(), text.size() + 1);
    if (copy) {
        text.copy(copy, text.size());
    }
    return copy;
}

void freeInPool(char const* text) {
    mem::freeArray(Config::getPool(), text);
}

} // namespace part::ext
