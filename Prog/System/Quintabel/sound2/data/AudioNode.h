#pragma once

#include "sound2/Properties.h"
#include "sound2/core/SoundInstance.h"
#include "sound2/data/AudioBus.h"

namespace sound2 {

struct SoundProject;

/// A value of which projects also store a random range, which nothing draws from.
template <class T>
struct RandomRangeBased {
    DECLARE_TYPE_ID(RandomRangeBased, rtti::templateId("sound2::RandomRangeBased", rtti::typeId<T>));

    T value;
    uint32_t range[2];
};

enum class PlayResult {
    Started,
    Refused, ///< by the limit of a node
    NoVoice, ///< all of the device's are busy
    Unplayable,
};

/// A play on its way down the tree, and what it has found there.
struct PlayRequest {
    VoiceOwner& owner;
    SoundInstance* voice = nullptr;
    Properties offsets{};      ///< the defaults of the nodes below the one that was asked
    bool isContinuous = false; ///< whether a container on the way wants another sound after this one
};

/// A node of the project's tree of mixers, containers and sounds. Ids count from 1 in depth-first order, so a
/// subtree is a range of ids. The operations need the project installed, and are for the updating thread.
struct AudioNode {
    static constexpr uint16_t noCurves = 0xFFFF;

    struct DefaultSettings {
        RandomRangeBased<float> unusedFirst;
        RandomRangeBased<float> lowPass;
        RandomRangeBased<float> unused[2];
        RandomRangeBased<float> pitch;
        RandomRangeBased<float> volume;
    };

    /// Ranges of the project's curves, by the property that they drive.
    struct CurvesBlock : MultiRange<uint16_t, uint8_t, 8> {
        static constexpr uint32_t rangeOf(Property property) {
            return property == LowPass ? 0 : property + 1;
        }
    };

    explicit AudioNode(datacompile::Input& in);
    virtual ~AudioNode() = default;

    /// Starts a voice. Only sounds and random or sequence containers can.
    virtual PlayResult play(PlayRequest& request);
    virtual char const* typeName() const { return "AudioNode"; }

    /// Whether what this kind adds is valid for a bank of `soundCount` sounds.
    virtual bool fits(uint32_t /*soundCount*/) const { return true; }
    /// Finds the nodes that this one plays, once all nodes are known to be valid. False when they aren't
    /// there.
    virtual bool link(SoundProject const& /*project*/) { return true; }

    uint16_t id() const { return childrenBegin - 1; }

    Properties ownDefaults() const;

    /// Whether a voice may start here. At each full node on the way to the root it stops the oldest voice, or
    /// refuses.
    bool checkInstanceLimit() const;

    NodePathNode path;
    uint16_t curvesBlockIndex;
    uint16_t defaultSettingsIndex;
    AudioNode* parent;
    AudioBus* outputBus;
    uint16_t childrenBegin;
    uint16_t childrenEnd;
    uint16_t maxInstances;
    uint16_t refuseWhenFull;
    uint16_t limitInstances;
    uint16_t padding;
    uintptr_t reserved;

private:
    bool _makeRoom() const;
    bool _isAtOrBelow(AudioNode const& ancestor) const;
};

IMAGE_LAYOUT(AudioNode, 40, (path, 4), (parent, 16), (childrenBegin, 24), (limitInstances, 32));
IMAGE_LAYOUT(AudioNode::DefaultSettings, 72, (lowPass, 12), (pitch, 48));
IMAGE_LAYOUT(AudioNode::CurvesBlock, 10);

struct AudioNodeActorMixer final : AudioNode {
    explicit AudioNodeActorMixer(datacompile::Input& in) : AudioNode(in) { in.record(this); }
    char const* typeName() const override { return "AudioNodeActorMixer"; }
};

struct AudioNodeBlendContainer final : AudioNode {
    explicit AudioNodeBlendContainer(datacompile::Input& in) : AudioNode(in) { in.record(this); }
    char const* typeName() const override { return "AudioNodeBlendContainer"; }
};

struct AudioNodeSound final : AudioNode {
    explicit AudioNodeSound(datacompile::Input& in) : AudioNode(in) { in.record(this); }

    PlayResult play(PlayRequest& request) override;
    char const* typeName() const override { return "AudioNodeSound"; }
    bool fits(uint32_t soundCount) const override { return outputBus && headerIndex < soundCount; }

    uint16_t headerIndex;
    uint16_t voiceFlag;
    uint16_t looping;
    uint16_t infiniteLoop;
    uint16_t loopCount;
    uint16_t unused;
};

IMAGE_LAYOUT(AudioNodeActorMixer, 40);
IMAGE_LAYOUT(AudioNodeBlendContainer, 40);
IMAGE_LAYOUT(AudioNodeSound, 52, (headerIndex, 40), (loopCount, 48));

} // namespace sound2
