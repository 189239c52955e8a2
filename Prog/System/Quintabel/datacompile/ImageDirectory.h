#pragma once

#include "datacompile/TypeInfo.h"

#include <vector>

namespace datacompile {

/// The objects of one class, side by side.
struct ClassBlock {
    bool contains(void const* address) const { return reinterpret_cast<uintptr_t>(address) - begin < size; }
    bool isPlainData() const { return !type || !type->creator; }
    size_t objectCount() const { return type ? size / type->size : 0; }
    std::byte* object(size_t index) const { return reinterpret_cast<std::byte*>(begin + index * type->size); }

    /// Runs the `_Destructor` hooks of all the objects, last object first and owners before their parts.
    void destroyObjects() const;

    uintptr_t begin = 0;
    size_t size = 0;
    /// Null for a block that the loader skips.
    TypeRecord* type = nullptr;
    /// That of `type`, kept at hand for the check of every pointer.
    rtti::TypeId typeId = type ? type->info->typeId : 0;
    /// The furthest that a text has been found to end, for units of 1, 2 and 4 bytes.
    mutable uintptr_t lastTerminators[3] = {};
};

/// The class table of an image, checked and resolved: it knows what lies at any address of the image.
class ImageDirectory {
public:
    /// Reads the header of an image of which `available` bytes may be touched. Gives null, or else what is
    /// wrong.
    char const* parse(void* image, size_t available);

    /// Header included; 0 when the header is bad.
    size_t imageSize() const { return _imageSize; }
    /// Those of interfaces are left out, so that no pointer can designate their objects.
    std::span<ClassBlock const> blocks() const { return _blocks; }
    bool hasUnknownTypes() const { return _hasUnknownTypes; }
    bool hasInterfaces() const { return _hasInterfaces; }

    /// Null for an address outside all blocks.
    ClassBlock const* blockAt(void const* address) const;

    /// Whether `count` `T`s lie at `first`. For an image type that means objects built as `T`s, or as
    /// something that recorded a `T` there. Plain data only has to be aligned and inside one block.
    template <class T>
    bool holds(T* first, size_t count = 1) const {
        ClassBlock const* const block = blockAt(first);
        return block && holdsIn(*block, first, count);
    }

    /// The same, for an address in `block`.
    template <class T>
    static bool holdsIn(ClassBlock const& block, T* first, size_t count) {
        auto const address = reinterpret_cast<uintptr_t>(first);
        size_t const offset = address - block.begin;
        if (count > (block.size - offset) / sizeof(T)) {
            return false;
        }
        if constexpr (ImageType<T>) {
            if (block.typeId == rtti::typeId<T>) [[likely]] {
                return offset % sizeof(T) == 0;
            }
            return _holdsNested(block, offset, count, sizeof(T), rtti::typeId<T>);
        } else {
            // Writing to an array that overlapped built objects could forge pointers. Untyped arrays say
            // `char`.
            bool const mayOverlapObjects = count == 1 || std::is_const_v<T> || std::is_same_v<T, char>;
            return address % alignof(T) == 0 && (mayOverlapObjects || block.isPlainData());
        }
    }

private:
    static bool _holdsNested(ClassBlock const& block, size_t offset, size_t count, size_t stride,
                             rtti::TypeId typeId);

    std::vector<ClassBlock> _blocks;
    size_t _imageSize = 0;
    bool _hasUnknownTypes = false;
    bool _hasInterfaces = false;
};

} // namespace datacompile
