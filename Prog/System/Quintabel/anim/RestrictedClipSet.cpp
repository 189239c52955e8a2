/*
 * Copies a clip set with only the selected bones and extra channels, and finds which channels of a
 * clip carry motion or data. Each selection becomes an ascending list of old indices, and the same
 * kind of list drives the copying of clip entries and of name tables, so position i stays the same
 * channel in both. Names and key arrays are duplicated instead of shared. The clip set is
 * assembled after all clips are copied, and its constants are pooled last.
 */
#include "anim/RestrictedClipSet.h"

#include "anim/ClipLinear.h"
#include "anim/ClipUniform.h"
#include "anim/Pose.h"
#include "mem/Malloc.h"

#include <algorithm>

namespace anim {
namespace {

using Indices = std::vector<uint32_t>;

// Ascending order is what keeps the channels in their old order. Bits at `count` and above are not
// looked at: with bits 1, 3 and 6 set and a count of 5, the result is {1, 3}.
Indices selectedIndices(cstl::BitSet const& selection, uint32_t count) {
    Indices indices;
    for (uint32_t index = 0; index < count; ++index) {
        if (selection.test(index)) {
            indices.push_back(index);
        }
    }
    return indices;
}

// Each index must be below `all.size()`, since the subscript does not check it.
template <class T>
std::vector<T> pick(std::vector<T> const& all, Indices const& indices) {
    std::vector<T> picked;
    for (uint32_t const index : indices) {
        picked.push_back(all[index]);
    }
    return picked;
}

// These two give null for null, and are undone by `delete[]`.

char* copyText(char const* text) {
    return text ? ovsStrdupNew(text) : nullptr;
}

template <class T>
T const* copyArray(T const* values, size_t count) {
    // Null has to survive the copy: in a custom entry it marks a channel without data, which
    // findExtrasWithData looks for.
    if (!values) {
        return nullptr;
    }
    T* const copy = new T[count];
    std::copy_n(values, count, copy);
    return copy;
}

void copyEntry(ClipUniform::Entry& copy, ClipUniform::Entry const& source) {
    // The copy gets arrays of its own, so the flag for pooled constants must not come along. Flags
    // and key count are set before `channels()` is asked for sizes, because it is called on the
    // copy, which has nothing else filled in yet.
    copy.flags = source.flags & ~ClipUniform::Entry::PooledConstants;
    copy.keyCount = source.keyCount;
    auto const [translation, rotation, scale] = copy.channels();
    copy.translation = copyArray(source.translation, translation.size);
    copy.rotation = copyArray(source.rotation, rotation.size);
    copy.scale = copyArray(source.scale, scale.size);
}

void copyEntry(ClipUniform::CustomEntry& copy, ClipUniform::CustomEntry const& source) {
    copy.valueCount = source.valueCount;
    copy.name = copyText(source.name);
    copy.values = copyArray(source.values, source.valueCount);
}

// The constructor makes room for the kept channels, and the loops fill entry i from old entry
// `bones[i]` or `extras[i]`. The root track has one value per frame and is copied whole, whichever
// bones are kept.
std::unique_ptr<Clip> copyChannels(ClipUniform const& source, Indices const& bones, Indices const& extras) {
    auto copy = std::make_unique<ClipUniform>(source.duration, bones.size(), extras.size(), source.frameCount,
                                              source.frameRate);
    for (size_t i = 0; i < bones.size(); ++i) {
        copyEntry(copy->entries[i], source.entries[bones[i]]);
    }
    for (size_t i = 0; i < extras.size(); ++i) {
        copyEntry(copy->customEntries[i], source.customEntries[extras[i]]);
    }
    copy->rootTrack = copyArray(source.rootTrack, source.frameCount);
    return copy;
}

// Here the entries are copied as values, and the root curve is passed on whole, whichever bones
// are kept.
std::unique_ptr<Clip> copyChannels(ClipLinear const& source, Indices const& bones, Indices const& extras) {
    return std::make_unique<ClipLinear>(source.duration, pick(source.entries, bones),
                                        pick(source.customEntries, extras), source.rootCurve);
}

// The times need no change, because the copied clip keeps its duration.
std::unique_ptr<EventList> copyEvents(EventList const& source) {
    auto copy = std::make_unique<EventList>(source.count);
    for (int32_t i = 0; i < source.count; ++i) {
        copy->events[i].assign(source.events[i].name, source.events[i].times());
    }
    return copy;
}

// The clip's kind picks the `copyChannels` overload. An unknown kind gives null, which the
// constructor of RestrictedClipSet stores as an entry without a clip.
std::unique_ptr<Clip> restrictClip(Clip const& source, cstl::BitSet const& boneSelection,
                                   cstl::BitSet const& extraSelection) {
    Indices const bones = selectedIndices(boneSelection, source.boneCount);
    Indices const extras = selectedIndices(extraSelection, source.extraCount);
    std::unique_ptr<Clip> copy;
    if (source.kind == Clip::Kind::Uniform) {
        copy = copyChannels(static_cast<ClipUniform const&>(source), bones, extras);
    } else if (source.kind == Clip::Kind::Linear) {
        copy = copyChannels(static_cast<ClipLinear const&>(source), bones, extras);
    } else {
        return nullptr;
    }

    // The root is renumbered to its place among the kept bones: with bones {2, 5, 7}, root 5
    // becomes 1. A root that was not selected gives `noRoot`, and so does a negative one, which
    // the cast turns into a huge index that is not in the list.
    auto const root = std::ranges::find(bones, static_cast<uint32_t>(source.rootIndex));
    copy->rootIndex = root != bones.end() ? static_cast<int32_t>(root - bones.begin()) : Pose::noRoot;
    if (source.eventList) {
        copy->setEventList(copyEvents(*source.eventList));
    }
    return copy;
}

bool varies(auto const& curve) {
    return curve.keys.size() > 1;
}

} // namespace

cstl::BitSet findMovingBones(Clip const& clip) {
    cstl::BitSet bones(clip.boneCount);
    for (uint32_t i = 0; i < clip.boneCount; ++i) {
        if (clip.kind == Clip::Kind::Uniform) {
            bones.set(i, !static_cast<ClipUniform const&>(clip).entries[i].isConstant());
        } else if (clip.kind == Clip::Kind::Linear) {
            // One varying channel is enough: key counts of 1, 1 and 2 set the bit.
            auto const& [translation, rotation, scale] = static_cast<ClipLinear const&>(clip).entries[i];
            bones.set(i, varies(translation) || varies(rotation) || varies(scale));
        }
    }
    return bones;
}

cstl::BitSet findExtrasWithData(Clip const& clip) {
    cstl::BitSet extras(clip.extraCount);
    for (uint32_t i = 0; i < clip.extraCount; ++i) {
        if (clip.kind == Clip::Kind::Uniform) {
            extras.set(i, static_cast<ClipUniform const&>(clip).customEntries[i].values != nullptr);
        } else if (clip.kind == Clip::Kind::Linear) {
            extras.set(i, varies(static_cast<ClipLinear const&>(clip).customEntries[i].curve));
        }
    }
    return extras;
}

RestrictedClipSet::RestrictedClipSet(ClipSet const& source, cstl::BitSet const& bones,
                                     cstl::BitSet const& extras) {
    for (ClipSet::Entry const& entry : source.clips()) {
        // Growing `_clips` moves only the owning pointers, not the clips, so the raw pointers put
        // into `_entries` stay valid.
        _clips.push_back(entry.clip ? restrictClip(*entry.clip, bones, extras) : nullptr);
        _entries.emplace_back(_keepText(entry.name), _clips.back().get());
    }
    _clipSet = ClipSet(_entries, _keepNames(source.boneNames, bones, _boneNames),
                       _keepNames(source.extraNames, extras, _extraNames));
    _constantPool = poolConstants(_clipSet);
}

char const* RestrictedClipSet::_keepText(char const* text) {
    // The result points to the characters and not into the vector, so it outlives any growth of
    // `_texts`.
    return _texts.emplace_back(copyText(text)).get();
}

NameTable* RestrictedClipSet::_keepNames(NameTable const* source, cstl::BitSet const& selection,
                                         OwnedNameTable& names) {
    if (!source) {
        return nullptr;
    }
    for (uint32_t const index : selectedIndices(selection, source->count)) {
        names.entries.emplace_back(_keepText(source->entries[index].name));
    }
    // The table is made only once `entries` is complete. The pointer leads into a member of this
    // object, so it is good for as long as the object lives.
    return &names.table.emplace(names.entries);
}

} // namespace anim
