// The channels and clips of `AnimationBuilder`.

#include "gfx/Material.h"
#include "gfx/SceneNode.h"
#include "tools/builder/anim/AnimationBuilder.h"
#include "tools/builder/anim/BoneKeys.h"

namespace builder {
namespace {

using anim::ClipUniform;

// Calls the track at frame / frameRate seconds, so the clip's frameCount and frameRate must be set
// first. With 31 frames at 30 per second, the last call is at 30 / 30 = 1 second.
template <class T>
std::vector<T> sampleFrames(ClipUniform const& clip, Track<T> const& track) {
    std::vector<T> values;
    for (uint32_t frame = 0; frame < clip.frameCount; ++frame) {
        values.push_back(track(static_cast<float>(frame) / clip.frameRate));
    }
    return values;
}

/// Empty when there is none.
template <class T>
Track<T> findTrack(std::map<std::string, Track<T>> const& tracks, std::string const& name) {
    auto const found = tracks.find(name);
    return found != tracks.end() ? found->second : nullptr;
}

// Composes the motion with the rest pose. Without a track the default motion changes nothing, so
// the frames are all alike and `setBoneKeys` stores a single key for each channel.
std::vector<anim::Bone> sampleBone(ClipUniform const& clip, anim::Bone const& rest,
                                   Track<BoneMotion> const& track) {
    return sampleFrames<anim::Bone>(clip, [&](float seconds) {
        BoneMotion const motion = track ? track(seconds) : BoneMotion();
        return anim::Bone{rest.translation + motion.offset, rest.rotation * motion.rotation,
                          rest.scale * motion.scale};
    });
}

// The track must not be empty, since calling an empty std::function throws; `_addBoneTracks` tests
// it before coming here.
std::vector<ClipUniform::RootKey> sampleRoot(ClipUniform const& clip, Track<math::Vector3> const& track) {
    return sampleFrames<ClipUniform::RootKey>(clip, [&](float seconds) {
        math::Vector3 const position = track(seconds);
        return ClipUniform::RootKey{{position.x, position.y, position.z}, 0};
    });
}

// The later lookups go from channel to track, so a track under a misspelt name would otherwise be
// dropped silently.
template <class Tracks, class Channels>
void requireChannels(Tracks const& tracks, Channels const& channels) {
    for (auto const& track : tracks) {
        if (std::ranges::none_of(channels,
                                 [&](auto const& channel) { return channel.name == track.first; })) {
            fail("a clip has a track for the unknown channel " + track.first);
        }
    }
}

/// A table or sequence with an entry named after each channel.
template <class Table, class Channels>
Table& addNamedEntries(Image& image, Channels const& channels) {
    auto& table = image.add<Table>();
    table.count = static_cast<uint32_t>(channels.size());
    // Entry i belongs to channel i. The sequence builders rely on this when they fill in the rest
    // of the entries by index.
    auto const entries = image.makeArray(table.entries, channels.size());
    for (size_t i = 0; i < entries.size(); ++i) {
        image.setText(entries[i].name, channels[i].name);
    }
    return table;
}

} // namespace

// The rest pose is read from the node's local matrix now, so moving the node later does not change
// it. Only the address of the node is kept, and it must still be valid when `addNodeSequence`
// links it.
void AnimationBuilder::addBone(std::string const& name, gfx::SceneNode& node) {
    _requireNoClips();
    _bones.push_back({name, &node, toBone(node.getLocalMatrix())});
}

// With no node to read, the rest pose comes from the identity matrix, so a track gives the bone's
// whole place in its parent. Its entry in a node sequence is linked to null.
void AnimationBuilder::addBone(std::string const& name) {
    _requireNoClips();
    _bones.push_back({name, nullptr, toBone(math::mIdentity)});
}

void AnimationBuilder::addAttribute(std::string const& name, gfx::Material& material, uint32_t byteOffset) {
    _requireNoClips();
    _attributes.push_back({name, &material, byteOffset});
}

// Checks the description before anything is added to the image, then settles the timing, because
// sampling reads it back from the clip. Listing the clip in `_clips` is what closes the set of
// channels.
anim::Clip& AnimationBuilder::addClip(std::string const& name, ClipDescription const& description) {
    requireChannels(description.bones, _bones);
    requireChannels(description.extras, _attributes);
    // Written as a negation so that NaN is refused too; `duration <= 0` would let it through.
    if (!(description.duration > 0)) {
        fail("the clip " + name + " has no duration");
    }
    // A whole number of steps, and at least one, so that there is a first and a last frame. Half a
    // second at 25 frames per second gives 12.5, rounded to 13 steps: 14 frames at 13 / 0.5 = 26
    // per second, the last at 13 / 26 = 0.5 seconds.
    float const steps = std::max(std::round(description.duration * description.frameRate), 1.0f);
    auto& clip = _image.add<ClipUniform>();
    clip.kind = anim::Clip::Kind::Uniform;
    clip.duration = description.duration;
    clip.frameCount = static_cast<uint32_t>(steps) + 1;
    clip.frameRate = steps / description.duration;
    _addBoneTracks(clip, description);
    _addExtraTracks(clip, description);
    _setEvents(clip, description.events);
    _clips.emplace_back(name, &clip);
    return clip;
}

// Covers the clips added so far, in that order; one added later is not in this set. The name
// tables follow the same channel order as the entries inside the clips.
anim::ClipSet& AnimationBuilder::addClipSet() {
    auto& set = _image.add<anim::ClipSet>();
    set.clipCount = static_cast<uint32_t>(_clips.size());
    auto const entries = _image.makeArray(set.entries, _clips.size());
    for (size_t i = 0; i < entries.size(); ++i) {
        _image.setText(entries[i].name, _clips[i].first);
        _image.link(entries[i].clip, _clips[i].second);
    }
    _image.link(set.boneNames, addNamedEntries<anim::NameTable>(_image, _bones));
    _image.link(set.extraNames, addNamedEntries<anim::NameTable>(_image, _attributes));
    return set;
}

anim::ext::SceneNodeSequence& AnimationBuilder::addNodeSequence() {
    auto& sequence = addNamedEntries<anim::ext::SceneNodeSequence>(_image, _bones);
    for (size_t i = 0; i < _bones.size(); ++i) {
        _image.link(sequence.entries[i].node, _bones[i].node);
    }
    return sequence;
}

anim::ext::MaterialAttributeSequence& AnimationBuilder::addAttributeSequence() {
    auto& sequence = addNamedEntries<anim::ext::MaterialAttributeSequence>(_image, _attributes);
    for (size_t i = 0; i < _attributes.size(); ++i) {
        _image.link(sequence.entries[i].material, _attributes[i].material);
        sequence.entries[i].byteOffset = _attributes[i].byteOffset;
    }
    return sequence;
}

// Numbers the bones first and the attributes after them: with three bones, the second attribute is
// 3 + 1 = 4. A bone wins over an attribute of the same name.
uint32_t AnimationBuilder::_channelIndex(std::string const& name) const {
    auto const bone = std::ranges::find(_bones, name, &BoneChannel::name);
    auto const attribute = std::ranges::find(_attributes, name, &AttributeChannel::name);
    if (bone != _bones.end()) {
        return static_cast<uint32_t>(bone - _bones.begin());
    }
    if (attribute == _attributes.end()) {
        fail("there is no bone or attribute named " + name);
    }
    return static_cast<uint32_t>(_bones.size() + (attribute - _attributes.begin()));
}

// Clips match their entries to channels by position and may hold a root index, so a channel added
// later would be missing from the clips already built.
void AnimationBuilder::_requireNoClips() const {
    if (!_clips.empty()) {
        fail("bones and attributes must be added before the first clip");
    }
}

void AnimationBuilder::_addBoneTracks(ClipUniform& clip, ClipDescription const& description) {
    clip.boneCount = static_cast<uint32_t>(_bones.size());
    auto const entries = _image.makeArray(clip.entries, _bones.size());
    // A bone without a track gets an entry as well, which keeps entry i in step with bone i.
    for (size_t i = 0; i < entries.size(); ++i) {
        auto const frames = sampleBone(clip, _bones[i].rest, findTrack(description.bones, _bones[i].name));
        setBoneKeys(_image, entries[i], frames, description.isQuantized);
    }
    clip.rootIndex = description.rootBone.empty() ? anim::Pose::noRoot
                                                  : static_cast<int32_t>(_channelIndex(description.rootBone));
    // Independent of the root index above: a clip may name a root bone without having root motion,
    // and then rootTrack is not filled.
    if (description.rootMotion) {
        _image.setArray(clip.rootTrack, sampleRoot(clip, description.rootMotion));
    }
}

void AnimationBuilder::_addExtraTracks(ClipUniform& clip, ClipDescription const& description) {
    clip.extraCount = static_cast<uint32_t>(_attributes.size());
    auto const entries = _image.makeArray(clip.customEntries, _attributes.size());
    for (size_t i = 0; i < entries.size(); ++i) {
        // The name is set even when there is no track; only the values and their count are then
        // left as they were created. The values are plain floats, whether or not the clip is
        // quantized.
        _image.setText(entries[i].name, _attributes[i].name);
        if (Track<float> const track = findTrack(description.extras, _attributes[i].name)) {
            entries[i].valueCount = clip.frameCount;
            _image.setArray(entries[i].values, sampleFrames(clip, track));
        }
    }
}

void AnimationBuilder::_setEvents(anim::EventOwner& owner, EventDescriptions const& events) {
    // Without events no list is stored and the owner's link is not touched.
    if (events.empty()) {
        return;
    }
    auto& list = _image.add<anim::EventList>();
    list.count = static_cast<int32_t>(events.size());
    auto const stored = _image.makeArray(list.events, events.size());
    for (size_t i = 0; i < stored.size(); ++i) {
        _image.setText(stored[i].name, events[i].name);
        _image.setArray(stored[i].segments, events[i].segments);
        stored[i].segmentCount = static_cast<int32_t>(events[i].segments.size());
    }
    _image.link(owner.eventList, list);
}

} // namespace builder
