#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace fs {
class FILE_STREAM;
}

namespace gfx::tex {

class Texture;

/// A texture inside a chunk file: an in-place image whose root is a `Texture` that carries its own texels.
/// This is the work of that file's importer; `memory` and `reader` are as for
/// `datacompile::ext::sbf2::loadInPlace`.
struct TextureItem {
    static constexpr char const* typeName = "TexItem";
    static constexpr uint32_t version = 0x10013;

    /// Null, with an error logged, for another version or a damaged image.
    static Texture* load(uint32_t storedVersion, std::span<std::byte> memory, fs::FILE_STREAM& reader);
    /// For what `load` built at the reader's position.
    static void destroy(std::span<std::byte> memory, fs::FILE_STREAM& reader);
};

} // namespace gfx::tex
