#pragma once

#include "sound2/core/FadingValue.h"
#include "sound2/objects/DelayedActions.h"
#include "sound2/objects/Playback.h"
#include "sound2/objects/SoundObject.h"

namespace sound2 {

/// What one sound object has made of one audio node: its own property values, what it plays and its waiting
/// actions. It appears when an action of the object first reaches the node, and lasts as long as the object.
///
/// In each frame the values of the nodes above are added to its own, and handed to what it plays.
class ModifiedNode : public cstl::ExclusiveBidirectionalList<ModifiedNode>::Item {
public:
    /// The room that all nodes share.
    struct Stores {
        static constexpr uint32_t maxPlaybacks = 128;

        DelayedActions::Store normalActions{"normal", 1024, 512};
        DelayedActions::Store resumeActions{"resume", 512, 128};
        FixedStore<Playback, maxPlaybacks> playbacks{"Sound playbacks"};
    };

    ModifiedNode(AudioNode& node, SoundObject& owner, Stores& stores);

    /// Stops all that it plays.
    ~ModifiedNode();

    uint16_t id() const { return _node.id(); }

    /// Begins the node's turn in a frame. `previous` is the object's node that had the turn before, or null.
    void beginTurn(ModifiedNode const* previous);
    void endTurn(uint32_t now);

    /// Answers whether the action goes on to the nodes below this one.
    bool run(uint16_t actionId, uint32_t now);

    void schedule(Action::Instance const& instance, uint32_t delayMs, uint32_t now);

    // Resumes wait apart from the other actions, so that a pause can leave them running.
    DelayedActions normalActions;
    DelayedActions resumeActions;

private:
    void _startPlayback(Action const& action, uint32_t now);
    void _pause(Action const& action, uint32_t now);
    void _resume(Action const& action, uint32_t now);
    void _set(Property property, Action const& action, float limit, uint32_t now);
    void _reset(Property property, Action const& action, uint32_t now);

    Properties _inheritedValues() const;
    Properties _curveValues() const;
    float _sumOfCurves(AudioNode::CurvesBlock const& block, Property property) const;

    AudioNode& _node;
    SoundObject& _owner;
    Stores& _stores;

    /// The object's nearest modified node above this one, as of this turn.
    ModifiedNode const* _ancestor = nullptr;

    std::array<FadingValue, std::size(allProperties)> _ownValues; ///< at first the node's defaults
    Properties _values{}; ///< with what it inherits, as of the last turn

    cstl::SafeExclusiveBDList<Playback> _playbacks; ///< oldest first
    uint32_t _pauseDepth = 0;
};

} // namespace sound2
