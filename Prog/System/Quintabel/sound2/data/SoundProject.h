#pragma once

#include "cstl/Pointer.h"
#include "sound2/data/AudioNodeRandomSequenceContainer.h"
#include "sound2/data/DSPEffects.h"
#include "sound2/data/SoundEvent.h"

namespace sound2 {

/// The root of the project file: the game's whole sound design.
struct SoundProject {
    static constexpr uint16_t firstNodeId = 1;

    explicit SoundProject(datacompile::Input& in);

    /// The installed project, or null. Its tables don't change meanwhile, so any thread may look events up.
    static SoundProject* current() { return _current; }

    /// Checks every index and id, against a bank of `soundCount` sounds, so that playing needs no checks.
    /// False, with the reason in the log, for a project that is damaged.
    bool install(uint32_t soundCount);
    static void uninstall();

    AudioNode& node(uint16_t id) const { return *nodes[id - firstNodeId]; }

    template <class T>
    using Table = cstl::ArrayRuntime<T>;

    Table<NodePathNode> paths;
    Table<GameParameter> gameParameters; ///< sorted by name
    Table<RTPCCurve> curves;
    Table<uint16_t> sequenceIds;
    Table<AudioBus> buses;
    Table<AudioBus::CurvesBlock> busCurveBlocks;
    Table<AudioNode::CurvesBlock> nodeCurveBlocks;
    Table<AudioNode::DefaultSettings> nodeDefaults;
    Table<AudioNodeActorMixer> mixers;
    Table<AudioNodeBlendContainer> blendContainers;
    Table<AudioNodeRandomSequenceContainer> randomSequenceContainers;
    Table<AudioNodeSound> sounds;
    Table<cstl::Pointer<AudioNode>> nodes; ///< by id
    Table<SoundEvent> events;              ///< sorted by name, with capitals as small letters
    Table<Action> actions;
    Table<cstl::Pointer<DSPEffect>> effects;

private:
    /// The name of the first table with a fault, or null.
    char const* _findFaultyTable(uint32_t soundCount) const;
    bool _areNodesValid(uint32_t soundCount) const;
    bool _isValid(Action const& action) const;
    bool _isValid(AudioBus const& bus) const;
    bool _isValid(AudioNode::CurvesBlock const& block) const;

    static inline SoundProject* _current = nullptr;
};

IMAGE_LAYOUT(SoundProject, 128, (buses, 0x20), (nodeDefaults, 0x38), (nodes, 0x60), (effects, 0x78));

} // namespace sound2
