#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>
#include <memory>

namespace math::spline {
struct UniformSpline;
}

namespace part {

/// The six curves over a particle's life, interleaved so that one look-up serves them all. It is an image
/// type; outside an image it owns its entries.
struct AnimDirectionalVectorSpline {
    struct Entry {
        float red, green, blue, alpha;
        float scale, accel;
        float spare[2];
    };

    /// In the order of `Entry`.
    struct Curves {
        math::spline::UniformSpline const *red, *green, *blue, *alpha, *scale, *accel;
    };

    /// Null unless all six are there, with the same number of samples; and when memory runs out.
    static std::unique_ptr<AnimDirectionalVectorSpline> merge(Curves const& curves);

    explicit AnimDirectionalVectorSpline(datacompile::Input& in);
    AnimDirectionalVectorSpline(AnimDirectionalVectorSpline const&) = delete;
    AnimDirectionalVectorSpline& operator=(AnimDirectionalVectorSpline const&) = delete;
    ~AnimDirectionalVectorSpline();

    /// Image hook.
    bool _Validator() const { return entries && count != 0; }

    /// `count` samples and a copy of the last, so that every sample has a successor to blend with.
    Entry* entries;
    uint32_t count;

private:
    AnimDirectionalVectorSpline(Entry* ownEntries, uint32_t samples) : entries(ownEntries), count(samples) {}
};

IMAGE_LAYOUT(AnimDirectionalVectorSpline, 8, (entries, 0), (count, 4));
IMAGE_LAYOUT(AnimDirectionalVectorSpline::Entry, 32, (alpha, 12), (scale, 16), (accel, 20));

} // namespace part
