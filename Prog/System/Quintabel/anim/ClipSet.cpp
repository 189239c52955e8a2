/*
 * Finds clips by name, matches a target's channels with those of a set, and pools constant values.
 * For a mapping, each target name is looked up in the set's name tables, bones first and then
 * extras. Pooling has two steps that share one map: the constants of the uniform clips are
 * collected and detached, then the distinct values are laid out and the channels pointed at them.
 */
#include "anim/ClipSet.h"

#include "anim/ClipUniform.h"
#include "anim/NodeMapping.h"
#include "anim/ext/MaterialAttributeSequence.h"
#include "anim/ext/SceneNodeSequence.h"
#include "datacompile/AutoRegister.h"
#include "str/CString.h"

#include <map>
#include <set>

DATACOMPILE_REGISTER(anim::ClipSet);
DATACOMPILE_REGISTER(anim::ClipSet::Entry);

namespace anim {
namespace {

/// Fills `sources`, and answers whether that came out as the identity over all of `names`.
template <class Sequence>
bool matchNames(Sequence const* targets, NameTable const* names, std::span<int32_t> sources) {
    // The counts must agree as well: against the names hip and knee, a target with hip alone gets
    // source 0 in its place, yet doesn't cover the table.
    bool isIdentity = sources.size() == (names ? names->count : 0);
    for (size_t i = 0; names && i < sources.size(); ++i) {
        char const* const name = targets->entries[i].name;
        sources[i] = name ? names->indexOf(name) : NodeMapping::noSource;
        isIdentity &= sources[i] == static_cast<int32_t>(i);
    }
    return isIdentity;
}

/// Each distinct value, in the order of its bytes, with the channels that hold it.
using ConstantUsers = std::map<std::vector<std::byte>, std::set<std::byte const**>>;

/// Leaves the entry's constant channels null.
void takeConstants(ClipUniform::Entry& entry, ConstantUsers& constants) {
    for (auto const& [storage, size, isConstant] : entry.channels()) {
        if (isConstant && storage) {
            constants[{storage, storage + size}].insert(&storage);
            // Constants that an earlier call pooled belong to that block, so they are copied into
            // the map but not freed.
            if (!entry.has(ClipUniform::Entry::PooledConstants)) {
                delete[] storage;
            }
            storage = nullptr;
        }
    }
    // From here on the destructor leaves the constant channels alone. Without the flag it would
    // free addresses inside the pool.
    entry.flags |= ClipUniform::Entry::PooledConstants;
}

} // namespace

ClipSet::Entry::Entry(datacompile::Input& in) {
    in.relocateString(name);
    in.relocate(clip);
    in.record(this);
}

ClipSet::ClipSet(std::span<Entry> namedClips, NameTable* bones, NameTable* extras)
    : entries(namedClips.data()),
      clipCount(static_cast<uint32_t>(namedClips.size())),
      boneNames(bones),
      extraNames(extras),
      constantPool(nullptr),
      constantPoolSize(0) {}

ClipSet::ClipSet(datacompile::Input& in) {
    in.relocateArray(entries, clipCount);
    in.relocate(boneNames);
    in.relocate(extraNames);
    in.relocateArray(constantPool, constantPoolSize);
    in.record(this);
}

// Null can mean an unknown name as well as an entry whose clip is null.
Clip* ClipSet::findClip(std::string_view name) const {
    for (Entry const& entry : clips()) {
        if (str::equalsI(entry.name, name)) {
            return entry.clip;
        }
    }
    return nullptr;
}

std::unique_ptr<NodeMapping> createNodeMapping(ClipSet const& clipSet,
                                               ext::SceneNodeSequence const* sceneNodes,
                                               ext::MaterialAttributeSequence const* materialAttributes) {
    auto mapping = std::make_unique<NodeMapping>(sceneNodes ? sceneNodes->count : 0,
                                                 materialAttributes ? materialAttributes->count : 0);
    // Both results are stored before they are combined. Joining the calls with `&&` would leave
    // the extras unfilled whenever the bones differ.
    bool const keepsBones = matchNames(sceneNodes, clipSet.boneNames, mapping->boneSources());
    bool const keepsExtras = matchNames(materialAttributes, clipSet.extraNames, mapping->extraSources());
    return keepsBones && keepsExtras ? nullptr : std::move(mapping);
}

std::unique_ptr<std::byte[]> poolConstants(ClipSet& clipSet) {
    ConstantUsers constants;
    for (ClipSet::Entry const& named : clipSet.clips()) {
        // Null clips and clips of another class fail the cast and stay as they are. A clip under
        // two names is met twice, but its constants are already null the second time.
        if (auto* const clip = dynamic_cast<ClipUniform*>(named.clip)) {
            for (ClipUniform::Entry& entry : std::span(clip->entries, clip->boneCount)) {
                takeConstants(entry, constants);
            }
        }
    }

    size_t size = 0;
    for (auto const& [value, users] : constants) {
        // Equal values count once: two channels with the same 12 bytes and one with another 4 need
        // 16 bytes, not 28.
        size += value.size();
    }
    auto pool = size != 0 ? std::make_unique<std::byte[]>(size) : nullptr;
    std::byte* next = pool.get();
    for (auto const& [value, users] : constants) {
        for (std::byte const** const storage : users) {
            *storage = next;
        }
        next = std::ranges::copy(value, next).out;
    }
    clipSet.constantPool = pool.get();
    clipSet.constantPoolSize = static_cast<uint32_t>(size);
    return pool;
}

} // namespace anim
