#pragma once

#include "anim/Clip.h"
#include "anim/ClipSet.h"
#include "cstl/BitSet.h"

#include <optional>
#include <vector>

namespace anim {

/// A bit for each bone of the clip, set for those that have more than one key in some channel.
cstl::BitSet findMovingBones(Clip const& clip);

/// A bit for each extra channel, set for those of a uniform clip that have values, and for those of a linear
/// clip that have more than one key.
cstl::BitSet findExtrasWithData(Clip const& clip);

/// A copy of a clip set with only some of its channels, in their old order. It owns all that it consists of,
/// so the source may go.
class RestrictedClipSet {
public:
    /// A clip of an unknown kind keeps only its name.
    RestrictedClipSet(ClipSet const& source, cstl::BitSet const& bones, cstl::BitSet const& extras);
    RestrictedClipSet(RestrictedClipSet const&) = delete;
    RestrictedClipSet& operator=(RestrictedClipSet const&) = delete;

    ClipSet const& clipSet() const { return _clipSet; }

private:
    struct OwnedNameTable {
        std::vector<NameTable::Entry> entries;
        std::optional<NameTable> table;
    };

    char const* _keepText(char const* text);
    NameTable* _keepNames(NameTable const* source, cstl::BitSet const& selection, OwnedNameTable& names);

    std::vector<std::unique_ptr<char[]>> _texts;
    std::vector<std::unique_ptr<Clip>> _clips;
    std::vector<ClipSet::Entry> _entries;
    OwnedNameTable _boneNames;
    OwnedNameTable _extraNames;
    std::unique_ptr<std::byte[]> _constantPool;
    ClipSet _clipSet{{}, nullptr, nullptr};
};

} // namespace anim
