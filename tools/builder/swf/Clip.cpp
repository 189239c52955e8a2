/*
 * Records where and when characters appear in a timeline, and works out a placement's pose in any
 * of its frames; MovieBuilder later reads these records to write the frames.
 */
#include "tools/builder/swf/Clip.h"

#include "swf/Movie.h"
#include "tools/builder/Output.h"

namespace builder {

Placement& Placement::frames(uint32_t first, uint32_t last) {
    _firstFrame = first;
    _lastFrame = last;
    return *this;
}

Placement& Placement::tween(uint32_t frame, Pose const& pose) {
    _keys[frame] = pose;
    return *this;
}

Pose Placement::_poseIn(uint32_t frame) const {
    uint32_t previousFrame = _firstFrame;
    Pose previous = _start;
    // The map gives the keys in order of their frames. With first frame 0 and a key at 9, frame 3
    // is a third of the way from the start pose to the key's. From the last key on, its pose
    // holds.
    for (auto const& [keyFrame, pose] : _keys) {
        if (frame < keyFrame) {
            auto const fraction =
                static_cast<float>(frame - previousFrame) / static_cast<float>(keyFrame - previousFrame);
            return Pose::between(previous, pose, fraction);
        }
        previousFrame = keyFrame;
        previous = pose;
    }
    return previous;
}

Placement& Clip::place(swf::Charaster& character, Pose const& pose) {
    return _placements.emplace_back(character, pose);
}

Clip& Clip::label(uint32_t frame, std::string name) {
    if (frame >= _frameCount) {
        fail("the label " + name + " names a frame that doesn't exist");
    }
    _labels[frame] = std::move(name);
    return *this;
}

Clip& Clip::framesPerSecond(float rate) {
    _movie->frameDuration = 1 / rate;
    return *this;
}

} // namespace builder
