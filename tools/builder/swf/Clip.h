#pragma once

#include "tools/builder/swf/Pose.h"

#include <deque>
#include <map>
#include <string>

namespace swf {
class Charaster;
class Movie;
} // namespace swf

namespace builder {

class MovieBuilder;

/// A character's stay in a timeline: at first in all frames, with one pose.
class Placement {
public:
    Placement(swf::Charaster& character, Pose const& pose) : _character(&character), _start(pose) {}

    /// Both are included.
    Placement& frames(uint32_t first, uint32_t last);
    Placement& onlyIn(uint32_t frame) { return frames(frame, frame); }
    /// Moves evenly from the pose before to this one, which it has reached in `frame`.
    Placement& tween(uint32_t frame, Pose const& pose);

private:
    friend MovieBuilder;

    bool _isIn(uint32_t frame) const { return _firstFrame <= frame && frame <= _lastFrame; }
    Pose _poseIn(uint32_t frame) const;

    swf::Charaster* _character;
    Pose _start;
    std::map<uint32_t, Pose> _keys;
    uint32_t _firstFrame = 0;
    uint32_t _lastFrame = UINT32_MAX;
};

/// A timeline under construction. `MovieBuilder` makes and owns it.
class Clip {
public:
    /// Each character is drawn over those that were placed before it.
    Placement& place(swf::Charaster& character, Pose const& pose = {});
    Placement& place(Clip& clip, Pose const& pose = {}) { return place(*clip._character, pose); }

    /// Names a frame.
    Clip& label(uint32_t frame, std::string name);
    Clip& framesPerSecond(float rate);

    swf::Movie& movie() const { return *_movie; }

private:
    friend MovieBuilder;

    Clip(swf::Movie& movie, swf::Charaster& character, uint32_t frameCount)
        : _movie(&movie), _character(&character), _frameCount(frameCount) {}

    swf::Movie* _movie;
    /// What is placed: the movie, or the replaceable character around it.
    swf::Charaster* _character;
    uint32_t _frameCount;
    std::deque<Placement> _placements;
    std::map<uint32_t, std::string> _labels;
};

} // namespace builder
