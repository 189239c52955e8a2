/*
 * Draws integers from a range by reducing one random word modulo the range's size, computing in
 * unsigned so that wide signed ranges wrap instead of overflowing.
 */
#include "math/RandGen.h"

namespace math {

RandGen& RandGen::getGlobal() {
    static constinit RandGen global;
    return global;
}

int32_t RandGen::getIntInRange(int32_t lo, int32_t hi) {
    auto const first = static_cast<uint32_t>(lo);
    return static_cast<int32_t>(first + _drawOffset(static_cast<uint32_t>(hi) - first + 1, lo < hi));
}

uint32_t RandGen::getUInt32InRange(uint32_t lo, uint32_t hi) {
    return lo + _drawOffset(hi - lo + 1, lo < hi);
}

uint32_t RandGen::_drawOffset(uint32_t count, bool ascending) {
    // Drawn before the test, so that an empty range advances the sequence too.
    uint32_t const word = getUInt32();
    if (count == 0) {
        return ascending ? word : 0;
    }
    return word % count;
}

} // namespace math
