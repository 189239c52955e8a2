#pragma once

#include "anim/Accessor.h"
#include "anim/EventOwner.h"
#include "anim/Node.h"
#include "anim/Playback.h"

namespace anim {

class Clip;
struct NodeMapping;

/// Plays a range of one clip, and reports the clip's events and then its own. The clip and the mapping are
/// not owned, and either may be null; without a clip the pose is empty.
class AnimationNode final : public Node, public EventOwner {
public:
    /// Plays the whole clip. `playback` holds `PlaybackFlags`.
    AnimationNode(Clip const* source, NodeMapping const* sourceMapping,
                  Accessor<unsigned> const& playback = 0, Accessor<float> const& timeScale = 1,
                  std::unique_ptr<EventList> events = nullptr);
    AnimationNode(Clip const* source, NodeMapping const* sourceMapping, Accessor<unsigned> const& playback,
                  Accessor<float> const& timeScale, Accessor<float> const& start, Accessor<float> const& end,
                  std::unique_ptr<EventList> events = nullptr);
    explicit AnimationNode(datacompile::Input& in);
    AnimationNode(AnimationNode const& source, datainstance::PointerTranslator& translator);

    bool isBackward() const { return (flags.get() & PlayBackward) != 0; }
    bool isLooping() const { return (flags.get() & PlayLooping) != 0; }
    TimeSeg range() const { return {rangeStart.get(), rangeEnd.get()}; }

    /// A position, wrapped or clamped into the range. An empty range has only 0.
    float intoRange(float position) const;

    /// Goes to where `t` seconds of forward play lead, wrapped or clamped.
    void setTime(float t);

    /// The two halves of `evaluate`. A step that is not finite moves nothing.
    void advance(FiredEvents& events, float dt);
    void pushSample(OperationQueue& queue, float dt) const;

    /// Plays on to exactly this position; a loop takes a whole turn if it stands there already.
    void advanceTo(FiredEvents& events, float position);

    rtti::TypeId typeId() const override { return rtti::typeId<AnimationNode>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override;
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    /// Seconds from the start of the range.
    float time;
    Clip const* clip;
    NodeMapping const* mapping;
    Accessor<unsigned> flags;
    Accessor<float> rate;
    Accessor<float> rangeStart;
    Accessor<float> rangeEnd;

private:
    void _collectUntil(FiredEvents& events, float target) const;
    float _signedStep(float dt) const;
};

IMAGE_LAYOUT(AnimationNode, 92, (eventList, 8), (time, 16), (clip, 20), (mapping, 24), (flags, 28),
             (rate, 44), (rangeStart, 60), (rangeEnd, 76));

} // namespace anim
