/*
 * Looks up names in a sorted table by binary search. Exact and prefix look-ups share one search
 * and differ only in how many bytes they compare.
 */
#include "gfx/tools/FinderEntry.h"

#include "datacompile/AutoRegister.h"
#include "gfx/tools/Finder.h"

#include <algorithm>

DATACOMPILE_REGISTER(gfx::tools::FinderEntry);
DATACOMPILE_REGISTER(gfx::tools::NameFinder<char>);

namespace gfx::tools {
namespace {

/// The entries whose names agree with `key` in their first `length` bytes.
FinderEntry::Entries matching(FinderEntry::Entries entries, char const* key, size_t length) {
    // Gives each entry's sign relative to the key, and the search takes the run of zeros. This
    // needs entries sorted in strncmp's byte order.
    auto const order = [=](FinderEntry const& entry) { return std::strncmp(entry.name, key, length); };
    return std::ranges::equal_range(entries, 0, {}, order);
}

} // namespace

FinderEntry::FinderEntry(datacompile::Input& in) {
    in.relocateString(name);
    in.record(this);
}

FinderEntry::Entries FinderEntry::named(Entries entries, char const* name) {
    // The extra byte is the terminator: "ab" compares three bytes and so passes over "abc", which
    // `startingWith` would include.
    return name ? matching(entries, name, std::strlen(name) + 1) : Entries();
}

FinderEntry::Entries FinderEntry::startingWith(Entries entries, char const* prefix) {
    return prefix ? matching(entries, prefix, std::strlen(prefix)) : Entries();
}

bool FinderEntry::fits(uint32_t itemCount) const {
    // A run with no items passes whatever `first` is, as the iterator skips it.
    return name && (count <= 0 || uint64_t{first} + count <= itemCount);
}

} // namespace gfx::tools
