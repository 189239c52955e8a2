#include "part/DepthSort.h"

#include <array>
#include <numeric>

namespace part {
namespace {

constexpr int digitBits = 8;
constexpr int passCount = 32 / digitBits;
constexpr uint32_t digitValues = 1 << digitBits;

using Histogram = std::array<uint32_t, digitValues>;

/// Complemented, so that an ascending sort puts the largest depth first.
uint32_t digitOf(ParticleSortKey const& key, int pass) {
    return (~key.depthBits >> (pass * digitBits)) % digitValues;
}

} // namespace

std::span<ParticleSortKey const> sortFarToNear(std::span<ParticleSortKey> keys, ParticleSortKey* scratch) {
    Histogram histograms[passCount] = {};
    for (ParticleSortKey const& key : keys) {
#pragma GCC unroll passCount
        for (int pass = 0; pass < passCount; ++pass) {
            ++histograms[pass][digitOf(key, pass)];
        }
    }

    std::span<ParticleSortKey> other(scratch, keys.size());
    for (int pass = 0; pass < passCount && !keys.empty(); ++pass) {
        Histogram& places = histograms[pass];
        // Depths mostly share their exponent, and a digit that all keys have in common moves none of them.
        if (places[digitOf(keys.front(), pass)] == keys.size()) {
            continue;
        }
        std::exclusive_scan(places.begin(), places.end(), places.begin(), uint32_t{0});
        for (ParticleSortKey const key : keys) {
            other[places[digitOf(key, pass)]++] = key;
        }
        std::swap(keys, other);
    }
    return keys;
}

} // namespace part
