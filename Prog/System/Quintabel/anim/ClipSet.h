#pragma once

#include "anim/NameTable.h"

#include <memory>

namespace anim {

class Clip;
struct NodeMapping;

namespace ext {
struct MaterialAttributeSequence;
struct SceneNodeSequence;
} // namespace ext

/// The named clips of one object, which all have their channels in the same order. It owns nothing.
struct ClipSet {
    struct Entry {
        Entry(char const* clipName, Clip* namedClip) : name(clipName), clip(namedClip) {}
        explicit Entry(datacompile::Input& in);

        /// Image hook.
        bool _Validator() const { return name != nullptr; }

        char const* name;
        /// May be null.
        Clip* clip;
    };

    ClipSet(std::span<Entry> namedClips, NameTable* bones, NameTable* extras);
    explicit ClipSet(datacompile::Input& in);

    std::span<Entry> clips() const { return {entries, clipCount}; }

    /// That of the first entry with this name, ignoring ASCII case; or null.
    Clip* findClip(std::string_view name) const;

    Entry* entries;
    uint32_t clipCount;
    /// Either may be null.
    NameTable* boneNames;
    NameTable* extraNames;
    std::byte const* constantPool;
    uint32_t constantPoolSize;
};

IMAGE_LAYOUT(ClipSet, 24, (clipCount, 4), (boneNames, 8), (extraNames, 12), (constantPool, 16),
             (constantPoolSize, 20));
IMAGE_LAYOUT(ClipSet::Entry, 8, (name, 0), (clip, 4));

/// Matches a target's names, exactly, with those of the set. Either sequence may be null. Gives null when the
/// identity serves.
std::unique_ptr<NodeMapping> createNodeMapping(ClipSet const& clipSet,
                                               ext::SceneNodeSequence const* sceneNodes,
                                               ext::MaterialAttributeSequence const* materialAttributes);

/// For uniform clips that were built in memory: moves the values of their constant channels into one block,
/// each distinct value once. The block must last for as long as the clips are played.
[[nodiscard]] std::unique_ptr<std::byte[]> poolConstants(ClipSet& clipSet);

} // namespace anim
