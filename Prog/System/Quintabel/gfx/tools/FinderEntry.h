#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>
#include <span>

namespace gfx::tools {

/// One name of a `Finder`, and the run of items that it stands for. Entries are sorted by name, and
/// neighbours may have the same.
struct FinderEntry {
    using Entries = std::span<FinderEntry const>;

    explicit FinderEntry(datacompile::Input& in);

    static Entries named(Entries entries, char const* name);
    static Entries startingWith(Entries entries, char const* prefix);

    /// Whether it has a name, and its run lies among so many items.
    bool fits(uint32_t itemCount) const;

    char const* name;
    uint32_t first;
    int32_t count;
};

IMAGE_LAYOUT(FinderEntry, 12, (name, 0), (first, 4), (count, 8));

} // namespace gfx::tools
