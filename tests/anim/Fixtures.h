#pragma once

#include "anim/AnimationNode.h"
#include "anim/ClipLinear.h"
#include "anim/FiredEvents.h"
#include "anim/Listener.h"
#include "anim/Network.h"
#include "anim/Pose.h"
#include "datacompile/Loader.h"
#include "tests/support/data/AlignedImage.h"
#include "tests/support/vectors/VectorMatchers.h"
#include "tools/builder/anim/AnimationBuilder.h"

#include <gmock/gmock.h>

namespace anim::test {

using Names = std::vector<std::string>;
using support::IsNear;
using testing::ElementsAre;

/// A pose with memory of its own, all unset.
class PoseBuffer {
public:
    explicit PoseBuffer(uint32_t boneCount = 1, uint32_t extraCount = 0);

    Pose& operator*() { return _pose; }
    Pose* operator->() { return &_pose; }

private:
    std::vector<Bone> _memory;
    Pose _pose;
};

/// Aligned memory that is enough for any test.
std::span<std::byte> scratchMemory();

/// One bone that moves along X from `from`, at one unit a second.
std::unique_ptr<ClipLinear> rampClip(float duration, float from = 0,
                                     builder::EventDescriptions const& events = {});

std::unique_ptr<EventList> eventList(builder::EventDescriptions const& events);

inline std::unique_ptr<AnimationNode> playNode(Clip const& clip, unsigned flags = 0, float rate = 1) {
    return std::make_unique<AnimationNode>(&clip, nullptr, flags, rate);
}

Names namesOf(FiredEvents const& events);

/// Steps a node or a network, and keeps the latest pose and events.
struct Player {
    explicit Player(uint32_t boneCount = 1, uint32_t extraCount = 0) : pose(boneCount, extraCount) {}

    /// Both give the first bone's X.
    float step(Node& node, float dt);
    float step(Network& network, float dt);

    PoseBuffer pose;
    FiredEvents events{16};
};

/// Writes down "+name", "=name" and "-name" for the three phases.
struct EventLog : Listener {
    void onEvent(Event const& event, EventPhase phase) override;
    Names take() { return std::exchange(heard, {}); }

    Names heard;
    std::function<void()> afterEach;
};

/// An image that stays loaded for as long as this lives.
class LoadedImage {
public:
    explicit LoadedImage(builder::Image const& image) : LoadedImage(image.write()) {}
    explicit LoadedImage(builder::ImageBytes const& image) : LoadedImage(image.bytes, image.rootOffset) {}
    LoadedImage(std::span<std::byte const> bytes, uint32_t rootOffset);
    ~LoadedImage();

    /// Null when the image was refused.
    template <class T>
    T* root() const {
        return _loader.getObject<T>(_rootOffset);
    }

private:
    support::AlignedImage _bytes;
    datacompile::Loader _loader;
    uint32_t _rootOffset;
};

} // namespace anim::test
