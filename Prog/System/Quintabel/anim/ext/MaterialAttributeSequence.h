#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>
#include <span>

namespace datainstance {
class PointerTranslator;
}

namespace gfx {
class Material;
}

namespace anim::ext {

/// The material parameters that a pose's extra channels drive, in the pose's order. Outside an image it owns
/// its entries, but not their names. An instance has the copies of the materials, and is released in the same
/// pass as whatever else uses those.
struct MaterialAttributeSequence {
    struct Entry {
        Entry(char const* channelName = nullptr, gfx::Material* target = nullptr, uint32_t offset = 0)
            : name(channelName), material(target), reserved{}, byteOffset(offset) {}
        explicit Entry(datacompile::Input& in);

        /// Image hook.
        bool _Validator() const;

        char const* name;
        gfx::Material* material;
        uint16_t reserved[2];
        /// Of a float in the material's parameter block.
        uint32_t byteOffset;
    };

    explicit MaterialAttributeSequence(std::span<Entry const> targets);
    explicit MaterialAttributeSequence(datacompile::Input& in);
    MaterialAttributeSequence(MaterialAttributeSequence const& source,
                              datainstance::PointerTranslator& translator);
    MaterialAttributeSequence(MaterialAttributeSequence const&) = delete;
    MaterialAttributeSequence& operator=(MaterialAttributeSequence const&) = delete;
    ~MaterialAttributeSequence() { delete[] entries; }

    void destroyMembers(datainstance::PointerTranslator& translator);

    std::span<Entry> targets() const { return {entries, count}; }

    Entry* entries;
    uint32_t count;
};

IMAGE_LAYOUT(MaterialAttributeSequence, 8, (entries, 0), (count, 4));
IMAGE_LAYOUT(MaterialAttributeSequence::Entry, 16, (name, 0), (material, 4), (byteOffset, 12));

} // namespace anim::ext
