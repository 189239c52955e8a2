/*
 * Moves a position through a range of one clip and turns each step into fired events and one
 * sample operation. A step comes in seconds; _signedStep applies rate and direction to it, events
 * are collected from the old time to the unwrapped target, and only then does intoRange fold the
 * target back into the range. evaluate advances before it pushes, so the pose belongs to the end
 * of the step. Flags, rate and range are read through accessors at each use, so they may change
 * between steps.
 */
#include "anim/AnimationNode.h"

#include "anim/Clip.h"
#include "anim/NodeMapping.h"
#include "anim/NodeVisitor.h"
#include "anim/OperationQueue.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

#include <cmath>

DATACOMPILE_REGISTER(anim::AnimationNode);

namespace anim {

AnimationNode::AnimationNode(Clip const* source, NodeMapping const* sourceMapping,
                             Accessor<unsigned> const& playback, Accessor<float> const& timeScale,
                             std::unique_ptr<EventList> events)
    : AnimationNode(source, sourceMapping, playback, timeScale, 0, source ? source->duration : 0,
                    std::move(events)) {}

AnimationNode::AnimationNode(Clip const* source, NodeMapping const* sourceMapping,
                             Accessor<unsigned> const& playback, Accessor<float> const& timeScale,
                             Accessor<float> const& start, Accessor<float> const& end,
                             std::unique_ptr<EventList> events)
    : EventOwner(std::move(events)),
      clip(source),
      mapping(sourceMapping),
      flags(playback),
      rate(timeScale),
      rangeStart(start),
      rangeEnd(end) {
    // Needs the flags and the range set above: a backward node starts at the end of its range, not
    // at 0.
    reset();
}

AnimationNode::AnimationNode(datacompile::Input& in)
    : Node(in), EventOwner(in), flags(in), rate(in), rangeStart(in), rangeEnd(in) {
    in.relocate(mapping);
    in.relocate(clip);
    in.record(this);
}

AnimationNode::AnimationNode(AnimationNode const& source, datainstance::PointerTranslator& translator)
    : time(source.time),
      clip(source.clip),
      mapping(source.mapping),
      flags(source.flags, translator),
      rate(source.rate, translator),
      rangeStart(source.rangeStart, translator),
      rangeEnd(source.rangeEnd, translator) {
    // The list is shared with the source, not copied, so destroyMembers drops the pointer and
    // frees nothing.
    eventList = source.eventList;
}

Node* AnimationNode::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void AnimationNode::destroyMembers(datainstance::PointerTranslator& translator) {
    flags.destroyMembers(translator);
    for (Accessor<float>* const accessor : {&rate, &rangeStart, &rangeEnd}) {
        accessor->destroyMembers(translator);
    }
    eventList = nullptr;
}

void AnimationNode::reset() {
    time = isBackward() ? range().length() : 0;
}

void AnimationNode::setTime(float t) {
    time = intoRange(rate.get() * t);
}

void AnimationNode::evaluate(OperationQueue* queue, FiredEvents& events, float dt) {
    advance(events, dt);
    if (queue) {
        pushSample(*queue, dt);
    }
}

void AnimationNode::advance(FiredEvents& events, float dt) {
    float const target = time + _signedStep(dt);
    // Must see the old time and the unwrapped target. In a loop of length 2, a step of 1 from 1.5
    // collects from 1.5 to 2.5, and time then becomes 0.5.
    _collectUntil(events, target);
    time = intoRange(target);
}

void AnimationNode::advanceTo(FiredEvents& events, float position) {
    position = intoRange(position);
    float target = position;
    // The position is not ahead in the direction of play, so the way there leads over the end of
    // the range. Backward with length 2, going from 0.5 to 1.5 gives the target -0.5.
    if (isLooping() && (isBackward() ? position >= time : position <= time)) {
        float const turn = isBackward() ? -range().length() : range().length();
        target += turn;
        if (target - turn > position) {
            // An event at the position belongs to one of two steps. Rounded up, both or neither would have
            // it.
            target = std::nextafter(target, -HUGE_VALF);
        }
    }
    _collectUntil(events, target);
    time = position;
}

void AnimationNode::pushSample(OperationQueue& queue, float dt) const {
    if (clip) {
        // The time counts from the start of the range, so that start is added to get a place in
        // the clip.
        queue.pushSample(*clip, mapping, time + rangeStart.get(), _signedStep(dt));
    } else {
        queue.pushEmpty();
    }
}

void AnimationNode::accept(NodeVisitor& visitor) {
    visitor.visitAnimationNode(*this);
}

float AnimationNode::intoRange(float position) const {
    float const length = range().length();
    // The negated comparison also catches a NaN length.
    if (!(length > 0) || !std::isfinite(position)) {
        return 0;
    }
    if (!isLooping()) {
        return std::clamp(position, 0.0f, length);
    }
    // Rounded up to the end, it would meet that end's events again.
    float const beforeTheEnd = std::nextafter(length, 0.0f);
    // With length 2, 5 becomes 1 and -0.5 becomes 1.5; -2 would give 2 itself and is held just
    // below it.
    return position >= 0 ? std::fmod(position, length)
                         : std::min(length - std::fmod(-position, length), beforeTheEnd);
}

void AnimationNode::_collectUntil(FiredEvents& events, float target) const {
    if (clip) {
        clip->collectEvents(events, range(), time, target, isLooping());
    }
    collectEvents(events, range(), time, target, isLooping());
}

float AnimationNode::_signedStep(float dt) const {
    float const step = rate.get() * dt;
    if (!std::isfinite(step)) {
        return 0;
    }
    return isBackward() ? -step : step;
}

} // namespace anim
