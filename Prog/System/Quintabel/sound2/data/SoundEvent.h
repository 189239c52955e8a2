#pragma once

#include "sound2/Fade.h"
#include "sound2/data/NodePathNode.h"

namespace sound2 {

/// A named run of the project's actions.
struct SoundEvent : NodePathNode {
    struct Action;

    explicit SoundEvent(datacompile::Input& in) : NodePathNode(in) { in.record(this); }

    /// These look in the installed project, and give null for an unknown event. An id is the event's place in
    /// the table. The case of a name's letters doesn't count.
    static SoundEvent const* findById(unsigned id);
    static SoundEvent const* findByName(char const* name);

    uint16_t actionsBegin;
    uint16_t actionsEnd;
};

IMAGE_LAYOUT(SoundEvent, 12, (actionsBegin, 8));

struct SoundEvent::Action {
    // clang-format off
    enum Kind : uint8_t {
        Play, Break,
        Stop, StopAll, StopAllExcept,
        Pause, PauseAll, PauseAllExcept,
        Resume, ResumeAll, ResumeAllExcept,
        Mute, UnMute, UnMuteAll, UnMuteAllExcept,
        SetVolume, ResetVolume, ResetVolumeAll, ResetVolumeAllExcept,
        SetLfeVolume, ResetLfeVolume, ResetLfeVolumeAll, ResetLfeVolumeAllExcept,
        SetPitch, ResetPitch, ResetPitchAll, ResetPitchAllExcept,
        SetLpf, ResetLpf, ResetLpfAll, ResetLpfAllExcept,
        SetState, EnableState, DisableState, SetSwitch,
        EnableBypass, DisableBypass, ResetBypassEffect, ResetBypassEffectAll, ResetBypassEffectAllExcept,
        Trigger,
        Invalid,
    };
    // clang-format on

    // The bits of `kindByte`.
    static constexpr uint8_t kindMask = 0x3F;
    static constexpr uint8_t noTargetBit = 0x40;
    static constexpr uint8_t exceptBit = 0x80;

    // The bits of `flags`.
    static constexpr uint8_t shapeMask = 0x0F;
    static constexpr uint8_t globalBit = 0x10;
    static constexpr uint8_t absoluteBit = 0x20;
    static constexpr uint8_t modifierBit = 0x40;

    /// A target id from here on is this plus a bus's index.
    static constexpr uint16_t firstBusId = 0x8000;

    /// A stored value runs from minus its property's limit at 0 to plus that limit here, so that 32767 is
    /// exactly 0.
    static constexpr float fullValue = 65534;
    static constexpr float volumeLimit = 97;
    static constexpr float pitchLimit = 4800;
    static constexpr float lowPassLimit = 100;

    /// One posting of an action.
    struct Instance {
        uint32_t dueTime;   ///< the time of posting's frame, unless it was delayed
        uint32_t timestamp; ///< counts the postings
        uint16_t nodeId;    ///< 0 for all of the object's nodes
        uint16_t actionId;

        /// The order in which the instances that reach one node run. It holds across the wrap of the clock.
        bool runsBefore(Instance const& other) const;

        static bool byNodeIDAndTimestampAndActionIDLatestFirst(Instance const& a, Instance const& b);
    };

    Kind kind() const { return static_cast<Kind>(kindByte & kindMask); }
    /// For the log.
    char const* kindName() const;
    CurveShape shape() const { return static_cast<CurveShape>(flags & shapeMask); }

    /// A global action reaches every sound object, and the buses.
    bool isGlobal() const { return flags & globalBit; }
    bool isAbsolute() const { return flags & absoluteBit; }

    /// A pause with it lets delayed resumes count on; a resume with it lifts all levels of pause.
    bool hasModifier() const { return flags & modifierBit; }

    /// Whether it is one of the "except" kinds.
    bool sparesItsTarget() const;

    /// Whether it waits among the resumes when it is delayed.
    bool isResume() const;

    uint16_t instanceNodeId() const { return kindByte & noTargetBit ? 0 : targetId; }
    float decodedValue(float limit) const { return value * (2 * limit) / fullValue - limit; }

    /// These draw from the global generator, unless their bounds are equal.
    uint32_t drawDelay() const;
    Fade drawFade() const;

    uint16_t delayMin; ///< milliseconds when equal to `delayMax`; otherwise both are tens of milliseconds
    uint16_t delayMax;
    uint16_t fadeMin;
    uint16_t fadeMax;
    uint16_t value;
    uint16_t unused;
    uint16_t targetId; ///< for the "except" kinds, the node that is spared
    uint8_t kindByte;
    uint8_t flags;
};

IMAGE_LAYOUT(SoundEvent::Action, 16, (value, 8), (targetId, 12), (kindByte, 14));

using Action = SoundEvent::Action;

} // namespace sound2
