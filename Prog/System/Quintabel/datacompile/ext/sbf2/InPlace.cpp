/*
 * Builds or destroys an image directly in the memory of the chunk that holds it. Both entry points
 * find the image from the reader's position, let a `Loader` or `Unloader` work on it, and then
 * move the reader by the size which that reports.
 */
#include "datacompile/ext/sbf2/InPlace.h"

#include "cstl/ByteReader.h"
#include "datacompile/ImageFormat.h"
#include "fs/FileStream.h"
#include "ovs/Log.h"

#include <utility>

namespace datacompile::ext::sbf2 {
namespace {

constinit ImportContext currentContext;

struct Content {
    uint32_t rootOffset;
    /// From the start of the image to the end of the chunk; empty when the chunk is too short to have one.
    std::span<std::byte> image;
};

Content locateContent(std::span<std::byte> memory, ::fs::FILE_STREAM& reader) {
    cstl::ByteReader bytes(memory);
    bytes.seek(reader.Tell());
    // Pads the address, not the offset: at address 0x1002 and position 8, two bytes are skipped to
    // reach a multiple of 4.
    bytes.skip(cstl::paddingFor(reinterpret_cast<uintptr_t>(memory.data()) + bytes.position(),
                                format::headerAlignment));
    auto const rootOffset = bytes.read<uint32_t>();
    return {rootOffset, memory.last(bytes.remaining())};
}

uint64_t skipImage(std::span<std::byte> memory, Content const& content, size_t imageSize,
                   ::fs::FILE_STREAM& reader) {
    // With 1000 bytes of memory, an image span of 900 and an image size of 300, the image ends at
    // 400.
    uint64_t const imageEnd = memory.size() - content.image.size() + imageSize;
    return reader.Seek(static_cast<int64_t>(imageEnd - reader.Tell()), ::fs::FS_SEEK_CUR);
}

} // namespace

ImportContext const& importContext() {
    return currentContext;
}

void* detail::loadInPlace(ImportContext context, std::span<std::byte> memory, ::fs::FILE_STREAM& reader,
                          RootTest isRoot) {
    Content const content = locateContent(memory, reader);
    // The context is in place only while the `Loader` constructor runs. Putting the former one
    // back lets a load nested in another return to the outer context.
    ImportContext const enclosing = std::exchange(currentContext, context);
    Loader const loader(content.image.data(), content.image.size());
    currentContext = enclosing;
    skipImage(memory, content, loader.size(), reader);
    if (!loader.isLoaded()) {
        return nullptr;
    }
    // The range test comes first, because both the root test and the result index `memory` with
    // this offset.
    if (content.rootOffset >= memory.size() || !isRoot(loader.directory(), &memory[content.rootOffset])) {
        OVS_LOG_ERROR("datacompile::Loader")
            << "Refusing a damaged image: bad root offset " << content.rootOffset;
        // The objects are already built here, so they are destroyed before null is returned.
        Unloader(content.image.data(), content.image.size());
        return nullptr;
    }
    return &memory[content.rootOffset];
}

uint64_t destroyInPlace(std::span<std::byte> memory, ::fs::FILE_STREAM& reader) {
    Content const content = locateContent(memory, reader);
    return skipImage(memory, content, Unloader(content.image.data(), content.image.size()).size(), reader);
}

} // namespace datacompile::ext::sbf2
