#include "font3/TextFormat.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace font3 {

float TabStops::findStop(float position, float wordSpace) const {
    float const pass = std::accumulate(stops.begin(), stops.end(), 0.0f) * wordSpace;
    // Starts in the pass that reaches the position. The distances come from a file, and may be tiny.
    float const skipped = repeat && pass > 0 ? (std::ceil(position / pass) - 1) * pass : 0;
    float stop = std::clamp(skipped, 0.0f, std::max(position, 0.0f));
    for (float const distance : stops) {
        stop += distance * wordSpace;
        if (stop >= position) {
            return stop;
        }
    }
    return position;
}

} // namespace font3
