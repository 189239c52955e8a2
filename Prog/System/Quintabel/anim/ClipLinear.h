#pragma once

#include "anim/Clip.h"
#include "anim/Curve.h"

#include <string>

namespace anim {

struct Pose;
struct SampleRequest;

/// A clip of key-framed curves. It exists only in memory.
class ClipLinear final : public Clip {
public:
    /// One bone. It comes out unset when a curve is empty.
    struct Entry {
        Curve<math::Vector3> translation;
        Curve<Quaternion> rotation;
        Curve<math::Vector3> scale;
    };

    struct CustomEntry {
        std::string name;
        Curve<float> curve;
    };

    ClipLinear(float seconds, std::vector<Entry> bones, std::vector<CustomEntry> extras = {},
               Curve<math::Vector3> root = {});

    std::vector<Entry> const entries;
    std::vector<CustomEntry> const customEntries;
    /// Empty without root motion.
    Curve<math::Vector3> const rootCurve;
};

/// Writes every channel of `pose`; those that the clip has no data for become unset.
void sampleClipLinear(SampleRequest const& request, Pose& pose);

} // namespace anim
