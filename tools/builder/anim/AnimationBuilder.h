#pragma once

#include "anim/AnimationNode.h"
#include "anim/BlendMode.h"
#include "anim/ClipSet.h"
#include "anim/ClipUniform.h"
#include "anim/Network.h"
#include "anim/Pose.h"
#include "anim/ext/MaterialAttributeSequence.h"
#include "anim/ext/SceneNodeSequence.h"
#include "tools/builder/Image.h"
#include "tools/builder/anim/ClipDescription.h"

#include <optional>

namespace mesh {
struct Mesh;
}

namespace builder {

struct PlayOptions {
    /// `anim::PlaybackFlags`.
    uint32_t flags = 0;
    anim::Accessor<float> rate = 1;
    /// Default: the whole clip.
    std::optional<anim::TimeSeg> range = {};
    /// Besides those of the clip.
    EventDescriptions events = {};
};

struct TransitionOptions {
    /// Seconds; 0 switches at once.
    anim::Accessor<float> mixTime = 0;
    /// Unless it is empty, the transition is open only in a frame that passes this event.
    std::string event = {};
    /// Taken as soon as it is open, instead of on request.
    bool isAutomatic = false;
    /// Unless it is empty, the name of a switch that must not be 0.
    std::string condition = {};
};

/// Adds clips and one network to an image. Name the channels first, then add clips, then build the tree from
/// its leaves. Nodes and clips are the engine's own, so anything else can be set on them directly.
///
///     builder::AnimationBuilder animation(image);
///     animation.addBone("arm", arm);                          // a node of a MeshBuilder
///     auto& idle = animation.addClip("idle", {.duration = 2, .bones = {{"arm", [](float seconds) {
///         return BoneMotion{.rotation = turn(math::vUnitZ, 5 * std::sin(seconds * math::pi))};
///     }}}});
///     auto& cast = animation.addClip("cast", {
///         .bones = {{"arm", keyframes({{0, {}}, {0.4f, {.rotation = turn(math::vUnitZ, 90)}}, {1, {}}})}},
///         .events = {{"release", {{0.4f, 0.4f}}}, {"end", {{1, 1}}}}});
///     auto& machine = animation.stateMachine();
///     animation.addState(machine, "idle", &animation.loop(idle));
///     animation.addState(machine, "cast", &animation.play(cast));
///     animation.addTransition(machine, "idle", "cast", {.mixTime = 0.2f});
///     animation.addTransition(machine, "cast", "idle", {.event = "end", .isAutomatic = true});
///     animation.finish(machine, mage.finish());
class AnimationBuilder {
public:
    /// The network is the image's root, unless something was added before.
    explicit AnimationBuilder(Image& image);

    /// The node's local matrix is the bone's rest.
    void addBone(std::string const& name, gfx::SceneNode& node);
    /// Drives nothing, for a network without a mesh.
    void addBone(std::string const& name);
    /// An extra channel that drives one float; see `MeshBuilder::parameterOffset`.
    void addAttribute(std::string const& name, gfx::Material& material, uint32_t byteOffset);

    anim::Clip& addClip(std::string const& name, ClipDescription const& description);

    /// Gives what nodes take in place of a constant.
    anim::Accessor<float> addParameter(std::string const& name, float value);
    /// An unsigned parameter, for the conditions of transitions.
    void addSwitch(std::string const& name, unsigned value);

    anim::AnimationNode& play(anim::Clip const& clip, PlayOptions const& options = {});
    anim::AnimationNode& loop(anim::Clip const& clip) { return play(clip, {.flags = anim::PlayLooping}); }
    /// Holds the clip at a fraction of its duration.
    anim::Node& hold(anim::Clip const& clip, anim::Accessor<float> const& fraction);
    /// Animates nothing, and reports the event.
    anim::Node& signal(std::string const& eventName);

    anim::Node& blend(anim::Node& first, anim::Node& second, anim::Accessor<float> const& weight,
                      anim::BlendMode mode = anim::BlendMode::BLEND);
    /// Keeps the two clips in step at the marks of an event that both have.
    anim::Node& matchedBlend(anim::AnimationNode& first, anim::AnimationNode& second,
                             anim::Accessor<float> const& weight, std::string const& eventName,
                             anim::BlendMode mode = anim::BlendMode::BLEND);
    /// Keeps only the named bones and attributes.
    anim::Node& filter(anim::Node& input, std::vector<std::string> const& channels);
    /// Nodes with their relative chances.
    anim::Node& random(std::vector<std::pair<anim::Node*, float>> const& choices);

    /// The network lists its machines in the order they were made.
    anim::StateMachineNode& stateMachine();
    /// The first state is the initial one. One without a node holds the pose that it was entered with.
    anim::State& addState(anim::StateMachineNode& machine, std::string const& name, anim::Node* node,
                          EventDescriptions const& events = {});
    void addTransition(anim::StateMachineNode& machine, std::string const& from, std::string const& to,
                       TransitionOptions const& options = {});

    /// These list what has been added so far.
    anim::ClipSet& addClipSet();
    anim::ext::SceneNodeSequence& addNodeSequence();
    anim::ext::MaterialAttributeSequence& addAttributeSequence();

    /// One of the two, once, after all the rest. The second also makes the mesh play the network.
    anim::Network& finish(anim::Node& root);
    anim::Network& finish(anim::Node& root, mesh::Mesh& mesh);

private:
    struct BoneChannel {
        std::string name;
        gfx::SceneNode* node;
        anim::Bone rest;
    };

    struct AttributeChannel {
        std::string name;
        gfx::Material* material;
        uint32_t byteOffset;
    };

    template <class T>
    using Named = std::vector<std::pair<std::string, T>>;

    uint32_t _channelIndex(std::string const& name) const;
    void _requireNoClips() const;
    void _addBoneTracks(anim::ClipUniform& clip, ClipDescription const& description);
    void _addExtraTracks(anim::ClipUniform& clip, ClipDescription const& description);
    anim::Transition& _addMixTransition(anim::State const& source, anim::State const& target,
                                        anim::Accessor<float> const& mixTime);
    void _set(anim::Accessor<float>& field, anim::Accessor<float> const& value);
    void _setEvents(anim::EventOwner& owner, EventDescriptions const& events);

    Image& _image;
    anim::Network& _network;
    std::vector<BoneChannel> _bones;
    std::vector<AttributeChannel> _attributes;
    Named<anim::Clip*> _clips;
    Named<float> _parameters;
    Named<unsigned> _switches;
};

} // namespace builder
