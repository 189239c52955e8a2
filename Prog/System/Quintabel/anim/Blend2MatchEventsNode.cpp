/*
 * Plays two animation nodes from mark to mark so that both arrive together. For each stretch,
 * _playToNextMark asks both inputs how long they need, blends the two times by the weight into one
 * shared time, and advances each input by its own share of the step. Progress carries the time
 * left and the time each input has played from there to _push, which queues the samples once all
 * stepping is done. The segment indices must move along with the nodes, so the nodes should be
 * stepped through stepToMark whenever they reach a mark. Once finished is set, both inputs advance
 * by the plain step until reset.
 */
#include "anim/Blend2MatchEventsNode.h"

#include "anim/Blend2Node.h"
#include "anim/Clip.h"
#include "anim/NodeVisitor.h"
#include "anim/OperationQueue.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "math/Scalar.h"

#include <cmath>

DATACOMPILE_REGISTER(anim::Blend2MatchEventsNode);
DATACOMPILE_REGISTER(anim::Blend2MatchEventsNode::Animation);

namespace anim {
namespace {

using Animation = Blend2MatchEventsNode::Animation;

/// A step that passes more marks than this is not worth following.
constexpr int maxMarksPerStep = 1024;

// NaN fails the first comparison. Zero is refused too, as the result is used as a divisor and a
// stretch without length would bring the step no further.
bool isPlayable(float seconds) {
    return seconds > 0 && std::isfinite(seconds);
}

} // namespace

Animation::Animation(std::unique_ptr<AnimationNode> input, std::string_view eventName)
    : segment(0), nextSegment(0), speed(1) {
    // Ownership passes to the raw pointer, which the blend node's destructor deletes.
    init(*input.release(), eventName);
}

Animation::Animation(datacompile::Input& in) {
    in.relocate(event);
    in.relocate(node);
    in.record(this);
}

// The member-wise copy keeps the event pointer, which stays right because a cloned node refers to
// the same clip. Only the node itself is replaced by its clone.
Animation::Animation(Animation const& source, datainstance::PointerTranslator& translator)
    : Animation(source) {
    node = datainstance::cloneRef(source.node, translator);
}

// Trims the segments from both ends and stops at the first that fits, so those in between are not
// checked and are taken to be in order of time. With segments at 0.1-0.2, 0.6-0.7 and 1.1-1.2 and
// a range of 0.5 to 1, both indices become 1. The range is read only here: if it changes later,
// the indices stay.
void Animation::init(AnimationNode& input, std::string_view eventName) {
    node = &input;
    event = input.clip && input.clip->eventList ? input.clip->eventList->find(eventName) : nullptr;
    int32_t const count = event ? event->segmentCount : 0;
    TimeSeg const range = input.range();
    auto const isEarly = [&](TimeSeg const& mark) { return std::min(mark.start, mark.end) < range.start; };
    auto const isLate = [&](TimeSeg const& mark) { return std::max(mark.start, mark.end) > range.end; };
    firstSegment = 0;
    while (firstSegment < count && isEarly(event->segments[firstSegment])) {
        ++firstSegment;
    }
    // Without an event this is -1, below firstSegment, which _hasMarks takes as no marks. The
    // indices also cross when no segment fits.
    lastSegment = count - 1;
    while (lastSegment >= 0 && isLate(event->segments[lastSegment])) {
        --lastSegment;
    }
}

void Animation::reset() {
    node->reset();
    speed = 1;
    if (!_hasMarks()) {
        return;
    }
    bool const isBackward = node->isBackward();
    // The two indices are neighbours, and the one further on in the direction of play is the next
    // goal: nextSegment forward, segment backward. With marks 0 to 3 they start as 0 and 1, or
    // backward as 2 and 3. With a single mark both name it.
    segment = isBackward ? std::max(lastSegment - 1, firstSegment) : firstSegment;
    nextSegment = isBackward ? lastSegment : std::min(firstSegment + 1, lastSegment);
    float const mark = _markOf(isBackward ? lastSegment : firstSegment);
    node->setTime(mark < 0 ? 0 : std::min(mark, node->range().length()));
}

std::optional<float> Animation::timeToMatch() const {
    auto const isUsable = [this](int32_t index) { return index >= firstSegment && index <= lastSegment; };
    if (!_hasMarks() || !isUsable(segment) || !isUsable(nextSegment)) {
        return {};
    }
    float const mark = _nextMark();
    float distance = node->isBackward() ? node->time - mark : mark - node->time;
    // The mark lies over the end of the loop, or the node stands on it and needs a whole turn,
    // just as advanceTo plays it. At time 1.8 with length 2, a mark at 0.2 gives -1.6 + 2 = 0.4,
    // which takes 0.2 seconds at rate 2.
    if (distance <= 0 && node->isLooping()) {
        distance += node->range().length();
    }
    float const seconds = distance / node->rate.get();
    // A zero or negative rate never leads to the mark, and neither does a mark already passed
    // without looping.
    return distance > 0 && isPlayable(seconds) ? std::optional(seconds) : std::nullopt;
}

bool Animation::stepToMark(FiredEvents& events) {
    // Must come before the indices move, since _nextMark reads them.
    node->advanceTo(events, _nextMark());

    bool const isBackward = node->isBackward();
    bool hasWrapped = false;
    for (int32_t* const index : {&segment, &nextSegment}) {
        *index += isBackward ? -1 : 1;
        // The leading index runs out on arrival at the last mark, so a node that does not loop
        // reports its end right there, not one mark later.
        if (*index < firstSegment || *index > lastSegment) {
            *index = isBackward ? lastSegment : firstSegment;
            hasWrapped = true;
        }
    }
    return !hasWrapped || node->isLooping();
}

bool Animation::_hasMarks() const {
    return event && firstSegment >= 0 && firstSegment <= lastSegment && lastSegment < event->segmentCount;
}

float Animation::_nextMark() const {
    float const mark = _markOf(node->isBackward() ? segment : nextSegment);
    // With length 2 and a mark at 2, a loop gets the goal 0; from time 1.5, timeToMatch then finds
    // -1.5 + 2 = 0.5.
    bool const isAtTheEnd = std::abs(mark - node->range().length()) < tolerance;
    return !node->isLooping() ? mark : isAtTheEnd ? 0 : node->intoRange(mark);
}

float Animation::_markOf(int32_t index) const {
    TimeSeg const& marked = event->segments[index];
    // Segments are in clip time, the node's time starts at its range. A segment from 1.2 to 1.4 in
    // a range starting at 1 gives 0.2 forward and 0.4 backward.
    return (node->isBackward() ? marked.end : marked.start) - node->rangeStart.get();
}

/// How much of one evaluation's step is left, and how long each input has played in it.
struct Blend2MatchEventsNode::Progress {
    // Seconds of the blend node's step, while the played times below are warped seconds of each
    // input, before its rate applies.
    float left;
    float played1 = 0;
    float played2 = 0;
};

Blend2MatchEventsNode::Blend2MatchEventsNode(std::unique_ptr<AnimationNode> first,
                                             std::unique_ptr<AnimationNode> second,
                                             Accessor<float> const& blendWeight, std::string_view eventName,
                                             BlendMode blendMode)
    : animation1(std::move(first), eventName),
      animation2(std::move(second), eventName),
      weight(blendWeight),
      mode(blendMode) {
    reset();
}

Blend2MatchEventsNode::Blend2MatchEventsNode(datacompile::Input& in)
    : Node(in), animation1(in), animation2(in), weight(in) {
    in.record(this);
}

Blend2MatchEventsNode::Blend2MatchEventsNode(Blend2MatchEventsNode const& source,
                                             datainstance::PointerTranslator& translator)
    : animation1(source.animation1, translator),
      animation2(source.animation2, translator),
      weight(source.weight, translator),
      finished(source.finished),
      mode(source.mode) {}

Blend2MatchEventsNode::~Blend2MatchEventsNode() {
    delete animation1.node;
    delete animation2.node;
}

Node* Blend2MatchEventsNode::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void Blend2MatchEventsNode::destroyMembers(datainstance::PointerTranslator& translator) {
    datainstance::destroyRef(animation1.node, translator);
    datainstance::destroyRef(animation2.node, translator);
    weight.destroyMembers(translator);
}

void Blend2MatchEventsNode::reset() {
    animation1.reset();
    animation2.reset();
    finished = false;
}

void Blend2MatchEventsNode::evaluate(OperationQueue* queue, FiredEvents& events, float dt) {
    Progress progress{dt};
    int marks = 0;
    do {
        // Once finished is set, the short circuit skips matching altogether. Reaching the limit
        // sets it too, and the rest of the step is then played in one go.
        finished = finished || ++marks > maxMarksPerStep || !_playToNextMark(events, progress);
    } while (!finished && progress.left > 0);

    // Tests for nonzero, not positive, so that a negative step still moves inputs that no longer
    // match.
    if (progress.left != 0) {
        animation1.node->advance(events, progress.left);
        animation2.node->advance(events, progress.left);
        progress.played1 += progress.left;
        progress.played2 += progress.left;
    }
    if (queue) {
        _push(*queue, progress);
    }
}

void Blend2MatchEventsNode::accept(NodeVisitor& visitor) {
    visitor.visitBlend2MatchEventsNode(*this);
}

void Blend2MatchEventsNode::_forEachChild(ChildAction const& action) const {
    action(animation1.node);
    action(animation2.node);
}

bool Blend2MatchEventsNode::_playToNextMark(FiredEvents& events, Progress& progress) {
    std::optional<float> const time1 = animation1.timeToMatch();
    std::optional<float> const time2 = animation2.timeToMatch();
    // With times 1 and 0.5 and weight 0.5, the shared time is 0.75 and the speeds are 1.33 and
    // 0.67. A step of 0.3 then plays 0.4 and 0.2 seconds, 40% of the way for both.
    float const sharedTime = time1 && time2 ? math::lerp(*time1, *time2, weight.get()) : 0;
    if (!isPlayable(sharedTime)) {
        return false;
    }
    animation1.speed = *time1 / sharedTime;
    animation2.speed = *time2 / sharedTime;
    // A step that would end this close to the marks ends on them. Otherwise rounding could carry one input
    // onto its mark and leave the other just short of its own.
    float const rest = progress.left - sharedTime;
    if (rest > -tolerance) {
        progress = {rest < tolerance ? 0 : rest, progress.played1 + *time1, progress.played2 + *time2};
        // Both calls are made before the results are combined, so the second input reaches its
        // mark even when the first has come to its last.
        bool const hasMore1 = animation1.stepToMark(events);
        bool const hasMore2 = animation2.stepToMark(events);
        return hasMore1 && hasMore2;
    }
    float const step1 = progress.left * animation1.speed;
    float const step2 = progress.left * animation2.speed;
    animation1.node->advance(events, step1);
    animation2.node->advance(events, step2);
    progress = {0, progress.played1 + step1, progress.played2 + step2};
    return true;
}

void Blend2MatchEventsNode::_push(OperationQueue& queue, Progress const& progress) const {
    auto const [showsFirst, showsSecond] = BlendShares(weight.get(), mode);
    if (showsFirst) {
        // However many marks were passed, an input gives one sample, with the whole time it
        // played. pushSample applies rate and direction to that time itself.
        animation1.node->pushSample(queue, progress.played1);
    }
    if (showsSecond) {
        animation2.node->pushSample(queue, progress.played2);
    }
    if (showsFirst && showsSecond) {
        queue.pushBlend(weight.get(), mode);
    }
}

} // namespace anim
