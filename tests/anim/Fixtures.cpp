/*
 * Makes the poses, clips, event lists and loaded images that the animation tests share, and steps
 * nodes and networks through time. A step clears the events, fills them and the pose anew, and
 * returns the first bone's X, so that a test can compare plain numbers.
 */
#include "tests/anim/Fixtures.h"

namespace anim::test {

// The memory is counted in whole bones, and the added one makes up for the remainder that the
// division drops.
PoseBuffer::PoseBuffer(uint32_t boneCount, uint32_t extraCount)
    : _memory(Pose::byteSize(boneCount, extraCount) / sizeof(Bone) + 1),
      _pose(reinterpret_cast<std::byte*>(_memory.data()), boneCount, extraCount) {
    _pose.clear();
}

std::span<std::byte> scratchMemory() {
    // All calls share this block, so what a step leaves here lasts until the next one.
    alignas(Pose::alignment) static std::byte memory[65536];
    return memory;
}

std::unique_ptr<ClipLinear> rampClip(float duration, float from, builder::EventDescriptions const& events) {
    ClipLinear::Entry const bone{
        {{{0, {from, 0, 0}}, {duration, {from + duration, 0, 0}}}}, {{{0, noRotation}}}, {{{0, {1, 1, 1}}}}};
    auto clip = std::make_unique<ClipLinear>(duration, std::vector{bone});
    clip->setEventList(eventList(events));
    return clip;
}

std::unique_ptr<EventList> eventList(builder::EventDescriptions const& events) {
    auto list = std::make_unique<EventList>(static_cast<int32_t>(events.size()));
    for (size_t i = 0; i < events.size(); ++i) {
        list->events[i].assign(events[i].name.c_str(), events[i].segments);
    }
    return list;
}

Names namesOf(FiredEvents const& events) {
    Names names;
    for (FiredEvent const& entry : events.entries()) {
        names.emplace_back(entry.event->nameView());
    }
    return names;
}

// Evaluation queues operations, and resolve then writes the pose. Unlike the overload for
// networks, this one dispatches nothing.
float Player::step(Node& node, float dt) {
    OperationQueue queue(Network::queueCapacity);
    events.clear();
    node.evaluate(&queue, events, dt);
    queue.resolve(*pose, scratchMemory());
    return pose->bones[0].translation.x;
}

float Player::step(Network& network, float dt) {
    events.clear();
    network.advance(dt);
    network.evaluate(*pose, events, scratchMemory());
    network.dispatchEvents(events);
    return pose->bones[0].translation.x;
}

void EventLog::onEvent(Event const& event, EventPhase phase) {
    // The phase is the index, so start, continuation and end must stay 0, 1 and 2. The entry is
    // stored before afterEach, which may destroy the network and the event with it.
    heard.push_back("+=-"[static_cast<int>(phase)] + std::string(event.nameView()));
    if (afterEach) {
        afterEach();
    }
}

LoadedImage::LoadedImage(std::span<std::byte const> bytes, uint32_t rootOffset)
    : _bytes(bytes), _loader(_bytes.data(), _bytes.size()), _rootOffset(rootOffset) {}

LoadedImage::~LoadedImage() {
    // Unloads while _bytes still exists, since members are destroyed after this body.
    datacompile::Unloader(_bytes.data(), _bytes.size());
}

} // namespace anim::test
