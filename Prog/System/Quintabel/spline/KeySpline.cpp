/*
 * Evaluates a keyed curve. A time outside the keys is either answered at once from the nearest key
 * or segment, or wrapped into their range; a binary search then finds the segment to interpolate.
 */
#include "spline/KeySpline.h"

#include <algorithm>
#include <cmath>

namespace math::spline {
namespace {

using Key = KeySpline::Key;
using Sample = KeySpline::Sample;

Sample sampleOf(Key const& key) {
    return {key.value, key.mode};
}

Sample sampleSegment(Key const& from, Key const& to, float time, float epsilon) {
    float const duration = to.time - from.time;
    // Written as a negation so that a NaN duration counts as flat too.
    if (from.mode == KeySpline::Hold || !(std::fabs(duration) > epsilon)) {
        return sampleOf(from);
    }
    // The fraction may lie outside 0 to 1, which is how the end segments extrapolate.
    return {from.value + (to.value - from.value) * ((time - from.time) / duration), from.mode};
}

float wrapInto(float time, float start, float end) {
    // `fmod` keeps the sign of the time, so a negative remainder counts back from the end. With
    // keys from 2 to 6, time 13 gives 2 + 3 = 5 and time 1 gives 6 - 1 = 5.
    return (time - start >= 0 ? start : end) + std::fmod(time - start, end - start);
}

} // namespace

Sample KeySpline::evaluate(float time, float epsilon) const {
    if (keys.size() < 2) {
        return keys.empty() ? Sample() : sampleOf(keys.front());
    }
    Key const& first = keys.front();
    Key const& last = keys.back();

    if (time <= first.time) {
        if (before == Constant) {
            return sampleOf(first);
        }
        if (before == Extrapolate) {
            return sampleSegment(first, keys[1], time, epsilon);
        }
        time = before == Cycle ? wrapInto(time, first.time, last.time) : time;
    }
    if (time >= last.time) {
        if (after == Constant) {
            return sampleOf(last);
        }
        if (after == Extrapolate) {
            return sampleSegment(keys[keys.size() - 2], last, time, epsilon);
        }
        time = after == Cycle ? wrapInto(time, first.time, last.time) : time;
    }

    // The search stops short of the last key, so that it finds one even when a file's times are out of order.
    auto const next =
        std::partition_point(keys.begin(), keys.end() - 1, [=](Key const& key) { return key.time < time; });
    // Nothing precedes the first key, so a time equal to its own must not reach `next[-1]`.
    return next == keys.begin() ? sampleOf(first) : sampleSegment(next[-1], *next, time, epsilon);
}

} // namespace math::spline
