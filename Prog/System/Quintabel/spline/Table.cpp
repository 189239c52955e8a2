/*
 * Evaluates and integrates curves given as evenly spaced samples. `integrateTableRepeating`
 * reduces its bounds to parts of [0, 1] for `integrateTable`, which takes its end values from
 * `interpolateTable` and adds up trapezoids between the samples.
 */
#include "spline/Table.h"

#include "cstl/Saturate.h"

#include <algorithm>
#include <cmath>

namespace math {
namespace {

/// Rounds a position up to the next sample, unless it is all but on one.
constexpr float almostOne = 0.999f;

// For an empty table `count - 1` wraps round, so callers must not index with the result before
// they have ruled that case out.
uint32_t sampleIndex(float position, uint32_t count) {
    return std::min(cstl::saturate<uint32_t>(position), count - 1);
}

float mean(float x, float y) {
    return std::max(x, y) - std::fabs(x - y) / 2;
}

} // namespace

float interpolateTable(float const* table, uint32_t count, float t) {
    if (count == 0) {
        return 0;
    }
    // NaN fails the comparison and so becomes 0. With 5 samples, t = 0.3 gives position 1.2,
    // between samples 1 and 2; at t = 1 both indices are 4, so nothing past the end is read.
    float const position = (t >= 0 ? std::min(t, 1.0f) : 0) * static_cast<float>(count - 1);
    uint32_t const below = sampleIndex(position, count);
    uint32_t const above = sampleIndex(position + almostOne, count);
    return table[below] + (table[above] - table[below]) * (position - static_cast<float>(below));
}

float spline::integrateTable(float const* table, uint32_t count, float a, float b) {
    float const valueA = interpolateTable(table, count, a);
    float const valueB = interpolateTable(table, count, b);
    auto const intervals = static_cast<float>(count - 1);
    uint32_t const first = sampleIndex(intervals * a + almostOne, count);
    uint32_t const last = sampleIndex(intervals * b, count);
    // No sample lies between the bounds, as with 5 samples, a = 0.3 and b = 0.4, where `first` is
    // 2 and `last` is 1: one trapezoid will do. A single sample must also leave here, before the
    // division by 0 intervals.
    if (count < 2 || first > last) {
        return (b - a) * mean(valueA, valueB);
    }

    float const step = 1 / intervals;
    float x = static_cast<float>(first) * step;
    // The two partial pieces at the ends; for a = 0.3 and b = 0.9 they are 0.3 to 0.5 and 0.75 to
    // 0.9, and the loop adds 0.5 to 0.75.
    float sum = (x - a) * mean(valueA, table[first]) +
                (b - static_cast<float>(last) * step) * mean(table[last], valueB);
    for (uint32_t i = first; i < last; ++i) {
        float const next = x + step;
        sum += (next - x) * mean(table[i], table[i + 1]);
        x = next;
    }
    return sum;
}

float spline::integrateTableRepeating(float const* table, uint32_t count, float a, float b) {
    if (b < a) {
        return -integrateTableRepeating(table, count, b, a);
    }
    auto const integral = [=](float from, float to) { return integrateTable(table, count, from, to); };
    float const periods = std::floor(b - a);
    float const whole = periods > 0 ? periods * integral(0, 1) : 0;

    // What is left is shorter than a period. Below 0 the curve is mirrored.
    float start = a;
    float end = b - periods;
    if (end < 0) {
        start = -end;
        end = -a;
    } else if (start < 0) {
        start += 1;
        end += 1;
    }
    float const from = start - std::trunc(start);
    float const to = from + (end - start);
    // A range past 1 wraps. For 0.8 to 1.3, a full period less 0.3 to 0.8 leaves 0.8 to 1 and 0 to
    // 0.3.
    return to <= 1 ? whole + integral(from, to) : whole + integral(0, 1) - integral(to - 1, from);
}

} // namespace math
