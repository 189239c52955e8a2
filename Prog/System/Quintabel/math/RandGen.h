#pragma once

#include <cstdint>

namespace math {

/// Marsaglia's xorshift128. A plain value; every `get` draws exactly one word. Not locked.
class RandGen {
public:
    /// Shared by everything on the UI thread. It is never reseeded, so every run draws the same sequence.
    static RandGen& getGlobal();

    void reset(uint32_t seed) {
        *this = RandGen();
        _x = seed;
    }

    uint32_t getUInt32() {
        uint32_t const t = _x ^ (_x << 11);
        _x = _y;
        _y = _z;
        _z = _w;
        _w = _w ^ (_w >> 19) ^ t ^ (t >> 8);
        return _w;
    }

    /// Never negative.
    int32_t getInt() { return static_cast<int32_t>(getUInt32() & INT32_MAX); }

    /// 0 to 1, both included: the largest words round up to 1.
    float getFloat() { return static_cast<float>(getUInt32()) * 0x1p-32f; }

    float getFloatInRange(float lo, float hi) { return lo + getFloat() * (hi - lo); }

    /// Both ends are included. The empty range, where `hi` is just below `lo`, gives `lo`.
    int32_t getIntInRange(int32_t lo, int32_t hi);
    uint32_t getUInt32InRange(uint32_t lo, uint32_t hi);

private:
    /// An offset below `count`, which has wrapped to 0 for both the empty and the full range.
    uint32_t _drawOffset(uint32_t count, bool ascending);

    uint32_t _x = 123456789;
    uint32_t _y = 362436069;
    uint32_t _z = 521288629;
    uint32_t _w = 88675123;
};

} // namespace math
