#pragma once

#include "anim/Accessor.h"
#include "anim/Transition.h"

namespace anim {

class Node;

/// A transition that fades linearly from the frozen pose of its source into the target's.
class MixTransition final : public Transition {
public:
    MixTransition(State const& source, char const* gateEvent, State& targetState,
                  Accessor<float> const& seconds, bool isAutomatic, char const* conditionName);
    explicit MixTransition(datacompile::Input& in);
    MixTransition(MixTransition const& source, datainstance::PointerTranslator& translator);

    Transition* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;

    void begin() override;
    void evaluate(BlendNodeList& sourceOperations, OperationQueue* queue, FiredEvents& events,
                  float dt) override;
    float mixTime() const override { return duration.get(); }
    float elapsed() const override { return elapsedTime; }
    bool canLeave(State const& source) const override;

    float elapsedTime;
    Accessor<float> duration;
    /// The nodes of the two states, which own them. Either may be null.
    Node* sourceNode;
    Node* targetNode;
};

IMAGE_LAYOUT(MixTransition, 60, (elapsedTime, 32), (duration, 36), (sourceNode, 52), (targetNode, 56));

} // namespace anim
