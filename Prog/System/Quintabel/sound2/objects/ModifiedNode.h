#pragma once

#include "sound2/data/AudioNode.h"
#include "sound2/objects/DelayedActions.h"
#include "sound2/objects/SoundGroups.h"

namespace sound2 {

/// What one sound object has made of one audio node: its own property values, its voices and its waiting
/// actions. It appears when an action of the object first reaches the node, and lasts as long as the object.
class ModifiedNode : public cstl::ExclusiveBidirectionalList<ModifiedNode>::Item {
public:
    ModifiedNode(AudioNode& node, SoundObject& owner, DelayedActions::Store& normalStore,
                 DelayedActions::Store& resumeStore);

    uint16_t id() const { return _node.id(); }

    /// Begins the node's turn in a frame. `previous` is the object's node that had the turn before, or null.
    void beginTurn(ModifiedNode const* previous, uint32_t now);
    void endTurn(uint32_t now) { _soundGroups.advance(now, /*evenIfPaused=*/true); }

    /// Answers whether the action goes on to the nodes below this one.
    bool run(uint16_t actionId, uint32_t now);

    // Resumes wait apart from the other actions, so that a pause can leave them running.
    DelayedActions normalActions;
    DelayedActions resumeActions;

private:
    void _play(Action const& action, uint16_t actionId);
    void _pause(Action const& action, uint32_t now);
    void _resume(Action const& action, uint32_t now);
    void _set(Property property, Action const& action, float limit);
    void _reset(Property property, Action const& action);

    void _setOffset(Property property, float offset, Fade const& fade);
    void _reapply(Property property, Fade const& fade);
    void _applyDelta(Property property, float delta, Fade const& fade);
    Properties _inheritedValues() const;

    void _applyCurves();
    float _sumOfCurves(AudioNode::CurvesBlock const& block, Property property) const;

    AudioNode& _node;
    SoundObject& _owner;

    /// The object's nearest modified node above this one, as of this turn.
    ModifiedNode const* _ancestor = nullptr;

    Properties _offsets;       ///< the node's own part; at first its defaults
    Properties _values;        ///< that plus what it inherits
    Properties _curveValues{}; ///< what the game parameters add for its voices
    SoundGroups _soundGroups;
};

} // namespace sound2
