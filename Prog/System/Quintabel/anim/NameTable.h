#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace anim {

/// The names of the bones, or of the extra channels, of a clip set. It owns nothing.
struct NameTable {
    struct Entry {
        Entry(char const* text) : name(text) {}
        explicit Entry(datacompile::Input& in);

        char const* name;
    };

    static constexpr int32_t notFound = -1;

    explicit NameTable(std::span<Entry> names)
        : entries(names.data()), count(static_cast<uint32_t>(names.size())) {}
    explicit NameTable(datacompile::Input& in);

    /// The position of the first that is exactly this.
    int32_t indexOf(std::string_view name) const;

    Entry* entries;
    uint32_t count;
};

IMAGE_LAYOUT(NameTable, 8, (entries, 0), (count, 4));
IMAGE_LAYOUT(NameTable::Entry, 4);

} // namespace anim
