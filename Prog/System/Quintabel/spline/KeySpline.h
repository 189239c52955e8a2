#pragma once

#include <cstdint>
#include <vector>

namespace math::spline {

/// A curve through keys, as an artist made it.
struct KeySpline {
    /// How the curve gets from a key to the next.
    enum Mode : uint8_t { Linear, Hold };
    /// What it does outside its keys.
    enum Behaviour : uint32_t { Constant, Extrapolate, Cycle };

    struct Key {
        float time = 0;
        float value = 0;
        Mode mode = Linear;
    };

    struct Sample {
        float value = 0;
        Mode mode = Linear; ///< of the segment that gave the value
    };

    /// A segment no longer than `epsilon` is flat. Without keys the value is 0.
    Sample evaluate(float time, float epsilon) const;

    /// In ascending time.
    std::vector<Key> keys;
    Behaviour before = Constant;
    Behaviour after = Constant;
};

} // namespace math::spline
