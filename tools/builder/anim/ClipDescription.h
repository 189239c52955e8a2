#pragma once

#include "anim/Event.h"
#include "anim/Quaternion.h"
#include "math/Vector.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace builder {

/// How far a bone is from its rest: an offset in its parent's space, and a turn and a scale in its own.
struct BoneMotion {
    math::Vector3 offset = math::vZero;
    anim::Quaternion rotation = anim::noRotation;
    math::Vector3 scale = {1, 1, 1};
};

/// Counter-clockwise, looking against the axis.
anim::Quaternion turn(math::Vector3 const& axis, float degrees);

/// A value at each second of a clip.
template <class T>
using Track = std::function<T(float seconds)>;

template <class T>
struct Keyframe {
    float seconds;
    T value;
};

/// A track that eases from each key to the next. The keys are in order, and there is at least one.
Track<BoneMotion> keyframes(std::vector<Keyframe<BoneMotion>> keys);

struct EventDescription {
    std::string name;
    std::vector<anim::TimeSeg> segments;
};

using EventDescriptions = std::vector<EventDescription>;

struct ClipDescription {
    float duration = 1;
    /// By name. A bone without a track rests, and such an extra channel stays unset.
    std::map<std::string, Track<BoneMotion>> bones = {};
    std::map<std::string, Track<float>> extras = {};
    EventDescriptions events = {};
    /// Rounded so that the last frame falls on the duration.
    float frameRate = 30;
    /// A fraction of the size, with rotations good to about a degree.
    bool isQuantized = false;
    /// Root motion, and the bone that it stands for; may be empty.
    Track<math::Vector3> rootMotion = {};
    std::string rootBone = {};
};

} // namespace builder
