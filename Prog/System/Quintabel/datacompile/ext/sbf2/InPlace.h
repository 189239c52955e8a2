#pragma once

#include "datacompile/Loader.h"

namespace fs {
class FILE_STREAM;
}

/// Images inside chunk files. At the reader's position lie, each aligned to 4 bytes, the root object's offset
/// from `memoryBase` and the image. `memory` is the reader's bytes from its position 0 up to the end of the
/// chunk.
namespace datacompile::ext::sbf2 {

/// What the importer passed to `loadInPlace`, for the constructors that run meanwhile.
struct ImportContext {
    void* allocator = nullptr;
    uintptr_t userValue = 0;
};

/// Empty outside `loadInPlace`.
ImportContext const& importContext();

namespace detail {

/// Whether the image holds an object of the wanted type at an address.
using RootTest = bool (*)(ImageDirectory const& directory, void* root);

void* loadInPlace(ImportContext context, std::span<std::byte> memory, ::fs::FILE_STREAM& reader,
                  RootTest isRoot);

} // namespace detail

/// Builds the image and moves the reader past it. Gives its root object; or null, with an error logged and
/// nothing left to destroy, when the image is refused or its root is no `Root`.
template <class Root>
Root* loadInPlace(void* allocator, std::span<std::byte> memory, ::fs::FILE_STREAM& reader,
                  uintptr_t userValue = 0) {
    auto const isRoot = [](ImageDirectory const& directory, void* root) {
        return directory.holds(static_cast<Root*>(root));
    };
    return static_cast<Root*>(detail::loadInPlace({allocator, userValue}, memory, reader, isRoot));
}

/// Destroys what `loadInPlace` built at the reader's position, and moves the reader past it. Gives the new
/// position.
uint64_t destroyInPlace(std::span<std::byte> memory, ::fs::FILE_STREAM& reader);

} // namespace datacompile::ext::sbf2
