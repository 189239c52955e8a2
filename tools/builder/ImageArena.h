#pragma once

#include "datacompile/TypeInfo.h"
#include "datamng/SectionSaver.h"
#include "tools/builder/Output.h"

#include <map>
#include <memory>

namespace builder {

/// An image that has been written out.
struct ImageBytes {
    Bytes bytes;
    uint32_t alignment;
    /// These positions count from the start of the file that the image was written for.
    uint32_t rootOffset;
    std::vector<datamng::SectionSaver::Reference> references;
};

/// The untyped half of `Image`: blocks of memory, and which of their words lead elsewhere.
class ImageArena {
public:
    ImageArena();
    ImageArena(ImageArena&&) noexcept;
    ImageArena& operator=(ImageArena&&) noexcept;
    ~ImageArena();

    /// Zeroed plain data.
    void* allocatePlain(size_t size, size_t alignment);

    /// Objects as they would be loaded from zeroed bytes, virtual tables included.
    void* allocateObjects(datacompile::TypeRecord& type, size_t count, bool isPolymorphic);

    /// `target` is null or lies in a block. Either replaces what the slot was marked as before.
    void markPointer(void const* slot, void const* target);
    void markFileReference(void const* slot, std::string_view fileName);

    /// The image for a file in which it will start at `position`, a multiple of 4. A null root is the first
    /// block.
    ImageBytes write(void const* root, uint32_t position) const;

private:
    struct Block;
    class Writer;

    Block& _addBlock(size_t size, size_t alignment);
    Block* _findBlock(void const* address) const;
    Block& _blockOf(void const* address, char const* what) const;

    /// In the order of their creation.
    std::vector<std::unique_ptr<Block>> _blocks;
    std::map<std::byte const*, Block*> _blocksByAddress;
};

} // namespace builder
