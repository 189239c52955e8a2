/*
 * Keeps an image as separate blocks of memory at fixed addresses, and turns them into the bytes of
 * a file. Allocating adds a block; marking a slot records, by its offset in the block, what it
 * leads to, while storing an address in the slot itself is left to the caller. Writing hands each
 * block to a saver as a field, cut at its marked slots, and the saver settles the positions.
 * Addresses are traced back to their block through a sorted map, so a pointer may lead into the
 * middle of one.
 */
#include "tools/builder/ImageArena.h"

#include "cstl/Unaligned.h"
#include "datacompile/ClassesTable.h"
#include "datacompile/Input.h"
#include "datacompile/saver/Saver.h"
#include "datamng/FileRecord.h"
#include "fs/FileStreamMem.h"

#include <deque>
#include <variant>

namespace builder {

using datacompile::detail::ObjectField;
using datacompile::detail::PlainField;
using datacompile::detail::PointerField;

namespace {

constexpr size_t slotSize = sizeof(void*);

} // namespace

struct ImageArena::Block {
    /// The target of a pointer, or the name of a file.
    using Link = std::variant<void const*, std::string>;

    uint32_t offsetOf(void const* address) const {
        return static_cast<uint32_t>(static_cast<std::byte const*>(address) - bytes.data());
    }

    // Longer than the block by the alignment less one, so that an aligned start fits in. It must
    // not be resized once the block is handed out, because links and the address map hold
    // addresses inside it.
    Bytes storage;
    std::span<std::byte> bytes;
    uint32_t alignment;
    /// Null for plain data.
    datacompile::TypeRecord const* type = nullptr;
    bool isPolymorphic = false;
    /// The objects as their constructor left them.
    Bytes blank;
    /// By offset.
    std::map<uint32_t, Link> links;
};

/// Describes the blocks to a `datacompile::Saver`, and owns what those descriptions point at.
class ImageArena::Writer {
public:
    explicit Writer(ImageArena const& arena) : _arena(arena) {
        for (auto const& block : arena._blocks) {
            rtti::TypeId const typeId =
                block->type ? block->type->info->typeId : datacompile::format::plainDataId;
            if (block->type && !datacompile::ClassesTable::findType(typeId)) {
                fail("a type lacks its DATACOMPILE_REGISTER, id " + std::to_string(typeId));
            }
            _fields[block.get()] = &_saver.add<ObjectField>(block->bytes.data(), typeId, block->alignment);
        }
        // A second pass, because a link can lead to a block that was created later; by now each
        // block has its field.
        for (auto const& block : arena._blocks) {
            _describe(*block);
        }
    }

    ImageBytes write(void const* root, uint32_t position) {
        constexpr size_t streamBlockSize = 65536;
        fs::FILE_STREAM_MEM_WRITE stream(streamBlockSize);
        datamng::SectionSaver section("", stream);
        section.setPosition(position);
        if (!_saver.write(section, section)) {
            fail("cannot write an image");
        }
        Bytes bytes(stream.GetFileSize());
        stream.FillMemoryPtr(bytes.data(), bytes.size());
        // The stream counts from the start of the file, so the bytes before the position are not
        // the image's: at position 16, a stream of 116 bytes leaves 100. The root's offset still
        // counts them.
        bytes.erase(bytes.begin(), bytes.begin() + position);

        Block const& rootBlock = _arena._blockOf(root, "the root");
        uint32_t const rootOffset = _fields[&rootBlock]->position() + rootBlock.offsetOf(root);
        return {std::move(bytes), _saver.alignment(), rootOffset, section.references()};
    }

private:
    /// Gives the block's field its members: the links, and the runs of bytes between them.
    void _describe(Block const& block) {
        ObjectField& field = *_fields[&block];
        Bytes& stored = _storedBytes.emplace_back(_withoutRunTimeWords(block));
        uint32_t done = 0;
        // The map gives the offsets in ascending order, which the subtraction needs. With 8-byte
        // slots, a block of 32 bytes with links at 8 and 24 becomes bytes 0 to 8, a link, bytes 16
        // to 24, a link and an empty run.
        for (auto const& [offset, link] : block.links) {
            field.add<PlainField>(stored.data() + done, offset - done);
            if (auto const* const fileName = std::get_if<std::string>(&link)) {
                _addFileReference(field, *fileName);
            } else {
                _addPointer(field, std::get<void const*>(link));
            }
            done = offset + slotSize;
        }
        field.add<PlainField>(stored.data() + done, stored.size() - done);
    }

    /// Addresses of this process must not reach a file, or no two builds would agree.
    Bytes _withoutRunTimeWords(Block const& block) const {
        Bytes stored(block.bytes.begin(), block.bytes.end());
        for (uint32_t offset = 0; offset + slotSize <= stored.size(); offset += slotSize) {
            std::byte* const word = &stored[offset];
            // Tested first, since an untouched table word also equals the blank one and would be
            // cleared below. Three objects of 24 bytes have theirs at 0, 24 and 48.
            if (block.isPolymorphic && offset % block.type->size == 0) {
                std::memcpy(word, datacompile::format::virtualTablePlaceholder, slotSize);
            } else if (block.type && std::memcmp(word, &block.blank[offset], slotSize) == 0) {
                // The constructor made this word out of zeros, and will again.
                std::memset(word, 0, slotSize);
            } else if (!block.links.contains(offset) && _isAddressInImage(word)) {
                fail("a pointer was assigned instead of linked, at offset " + std::to_string(offset));
            }
        }
        return stored;
    }

    bool _isAddressInImage(std::byte const* word) const {
        // Among 32-bit words, ordinary data looks like an address too often.
        return slotSize > sizeof(uint32_t) && _arena._findBlock(cstl::loadUnaligned<void const*>(word));
    }

    // A null target still gets its field, as the slot has been left out of the plain runs around
    // it.
    void _addPointer(ObjectField& owner, void const* target) {
        auto& pointer = owner.add<PointerField>();
        if (target) {
            Block const& block = _arena._blockOf(target, "a pointer's target");
            pointer.setTarget(_fields[&block], block.offsetOf(target));
        }
    }

    void _addFileReference(ObjectField& owner, std::string const& fileName) {
        // A record outside any file table serves to carry the name.
        auto& reference =
            _references.emplace_back(&_records.emplace_back(fileName.c_str(), mem::defaultPool()));
        owner.add<ObjectField>(&reference, rtti::typeId<datamng::ExtPointerData>).add<PointerField>();
    }

    ImageArena const& _arena;
    datacompile::Saver _saver;
    std::map<Block const*, ObjectField*> _fields;
    // Fields and references point into these containers, and adding to the end of a deque doesn't
    // move its earlier elements. The references come after the records they point at, and so are
    // destroyed first.
    std::deque<Bytes> _storedBytes;
    std::deque<datamng::FileRecord> _records;
    std::deque<datamng::ExtPointerData> _references;
};

// Defined here, where Block is complete, as the owning pointers need that to destroy one. A move
// hands over those pointers, so the blocks keep their addresses.
ImageArena::ImageArena() = default;
ImageArena::ImageArena(ImageArena&&) noexcept = default;
ImageArena& ImageArena::operator=(ImageArena&&) noexcept = default;
ImageArena::~ImageArena() = default;

void* ImageArena::allocatePlain(size_t size, size_t alignment) {
    return _addBlock(size, alignment).bytes.data();
}

void* ImageArena::allocateObjects(datacompile::TypeRecord& type, size_t count, bool isPolymorphic) {
    Block& block = _addBlock(type.size * count, type.alignment);
    block.type = &type;
    block.isPolymorphic = isPolymorphic;

    // Whatever the constructors acquire is given back at once; their complaints about empty objects don't
    // count.
    datacompile::ClassBlock const objects{reinterpret_cast<uintptr_t>(block.bytes.data()), block.bytes.size(),
                                          &type};
    datacompile::ImageDirectory const noImage;
    datacompile::Input(noImage).build(objects);
    objects.destroyObjects();
    // Copied after destroyObjects and before a caller can change anything, so that a word that
    // differs was set from outside.
    block.blank.assign(block.bytes.begin(), block.bytes.end());
    return block.bytes.data();
}

void ImageArena::markPointer(void const* slot, void const* target) {
    // Looked up for the check alone, so that a stray target ends the program here and not when the
    // image is written.
    if (target) {
        _blockOf(target, "a pointer's target");
    }
    Block& block = _blockOf(slot, "a pointer");
    block.links[block.offsetOf(slot)] = target;
}

void ImageArena::markFileReference(void const* slot, std::string_view fileName) {
    Block& block = _blockOf(slot, "a reference to a file");
    block.links[block.offsetOf(slot)] = std::string(fileName);
}

ImageBytes ImageArena::write(void const* root, uint32_t position) const {
    if (_blocks.empty() || position % datacompile::format::headerAlignment != 0) {
        fail("an image is empty or misplaced");
    }
    return Writer(*this).write(root ? root : _blocks.front()->bytes.data(), position);
}

ImageArena::Block& ImageArena::_addBlock(size_t size, size_t alignment) {
    Block& block = *_blocks.emplace_back(std::make_unique<Block>());
    block.storage.resize(size + alignment - 1);
    block.bytes = {mem::alignUp(block.storage.data(), alignment), size};
    block.alignment = static_cast<uint32_t>(alignment);
    _blocksByAddress[block.bytes.data()] = &block;
    return block;
}

ImageArena::Block* ImageArena::_findBlock(void const* address) const {
    // The block before the first one that starts beyond the address is the only candidate. With
    // 100 bytes at 1000 and another block at 2000, 1050 is found, while 900 and 1100 are in none.
    auto const after = _blocksByAddress.upper_bound(static_cast<std::byte const*>(address));
    if (after == _blocksByAddress.begin()) {
        return nullptr;
    }
    Block* const block = std::prev(after)->second;
    return std::less<void const*>()(address, std::to_address(block->bytes.end())) ? block : nullptr;
}

ImageArena::Block& ImageArena::_blockOf(void const* address, char const* what) const {
    Block* const block = _findBlock(address);
    if (!block) {
        fail(std::string(what) + " is not part of the image");
    }
    return *block;
}

} // namespace builder
