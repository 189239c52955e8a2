/*
 * Turns the class table at the head of an image into blocks with resolved types, and finds the
 * block or nested part that an address belongs to. Parsing walks the table and the object bytes in
 * step, so the blocks come out in ascending address order, which the binary search in blockAt
 * needs. Destruction and the search for nested parts rely on the part list of the type, which is
 * empty until a first object has been built.
 */
#include "datacompile/ImageDirectory.h"

#include "cstl/ByteReader.h"
#include "datacompile/ClassesTable.h"
#include "datacompile/ImageFormat.h"

#include <algorithm>
#include <ranges>

namespace datacompile {
namespace {

constexpr unsigned addressBits = 32;
/// An image names each type once, apart from blocks of plain data.
constexpr uint32_t maxClasses = 4 * ClassesTable::maxTypes;

// An object size of 28 accepts a total of 56 but not 60, whose last 4 bytes would belong to no
// object.
bool isOnStride(ClassBlock const& block) {
    return !block.type || (block.size % block.type->size == 0 && block.begin % block.type->alignment == 0);
}

} // namespace

void ClassBlock::destroyObjects() const {
    if (!type || !type->hasDestructors) {
        return;
    }
    for (size_t index = objectCount(); index-- > 0;) {
        for (NestedObject const& part : std::views::reverse(type->nested)) {
            if (part.type->destructor) {
                part.type->destructor(object(index) + part.offset);
            }
        }
    }
}

char const* ImageDirectory::parse(void* image, size_t available) {
    *this = {};
    auto const start = reinterpret_cast<uintptr_t>(image);
    cstl::ByteReader reader(image, available);
    auto const headerWord = reader.read<uint32_t>();
    // For example, 0x204 means two classes and an alignment of 16. Header and table then take 20
    // bytes; in an image at 0x1004 they end at 0x1018, and 8 bytes of padding lead to the first
    // object at 0x1020.
    unsigned const alignmentLog = headerWord & format::alignmentLogMask;
    uint32_t const classCount = headerWord >> format::classCountShift;
    cstl::ByteReader classes = reader.readBlock(classCount * format::classEntrySize);
    if (!reader.ok() || alignmentLog >= addressBits || classCount > maxClasses) {
        return "bad header";
    }
    // The alignment applies to the address, not to the offset.
    reader.skip(-(start + reader.position()) & ((uintptr_t{1} << alignmentLog) - 1));

    bool areAllOnStride = true;
    _blocks.reserve(classCount);
    while (!classes.atEnd()) {
        auto const typeId = classes.read<uint32_t>();
        auto const total = classes.read<uint32_t>();
        uintptr_t const begin = start + reader.position();
        // What follows a class that doesn't fit is no class either, and not worth a line in the log.
        if (!reader.skip(total)) {
            break;
        }
        TypeRecord* const type = typeId != format::plainDataId ? ClassesTable::findType(typeId) : nullptr;
        _hasUnknownTypes |= typeId != format::plainDataId && !type;
        bool const isInterface = type && type->isInterface;
        _hasInterfaces |= isInterface && total != 0;
        if (total != 0 && !isInterface) {
            _blocks.push_back({begin, total, type});
            areAllOnStride &= isOnStride(_blocks.back());
        }
    }
    if (!reader.ok()) {
        *this = {};
        return "the classes do not fit the image";
    }
    // Set before the stride verdict, so that an image refused for its stride still reports its
    // size.
    _imageSize = reader.position();
    if (!areAllOnStride) {
        _blocks.clear();
        return "a class is off its stride";
    }
    return nullptr;
}

ClassBlock const* ImageDirectory::blockAt(void const* address) const {
    auto const after =
        std::ranges::upper_bound(_blocks, reinterpret_cast<uintptr_t>(address), {}, &ClassBlock::begin);
    // With blocks at 0x1000 and 0x1040, the address 0x1030 picks the first, whose size then
    // decides.
    return after != _blocks.begin() && after[-1].contains(address) ? &after[-1] : nullptr;
}

bool ImageDirectory::_holdsNested(ClassBlock const& block, size_t offset, size_t count, size_t stride,
                                  rtti::TypeId typeId) {
    if (!block.type) {
        return false;
    }
    for (size_t index = 0; index < count; ++index) {
        // A run may cross from one object into the next, hence the remainder. In a type of 24
        // bytes, two elements of 8 bytes from offset 32 fall on part offsets 8 and 16.
        size_t const offsetInObject = (offset + index * stride) % block.type->size;
        auto const isWanted = [&](NestedObject const& part) {
            return part.offset == offsetInObject && part.type->typeId == typeId;
        };
        if (std::ranges::none_of(block.type->nested, isWanted)) {
            return false;
        }
    }
    return true;
}

} // namespace datacompile
