/*
 * Interleaves six separate curves into one array of entries and manages that array. `merge` builds
 * it in the default pool, to which the destructor returns it; the image constructor only relocates
 * one that is already there.
 */
#include "part/AnimDirectionalVectorSpline.h"

#include "datacompile/AutoRegister.h"
#include "mem/New.h"
#include "spline/UniformSpline.h"

DATACOMPILE_REGISTER(part::AnimDirectionalVectorSpline);
DATACOMPILE_REGISTER(part::AnimDirectionalVectorSpline::Entry);

namespace part {
namespace {

constexpr size_t entryAlignment = 16;

/// 0 when they differ, or one is missing.
uint32_t commonSampleCount(AnimDirectionalVectorSpline::Curves const& curves) {
    // Red comes first, so a missing red curve returns 0 before `curves.red->count` is read.
    for (auto const* curve :
         {curves.red, curves.green, curves.blue, curves.alpha, curves.scale, curves.accel}) {
        if (!curve || curve->count != curves.red->count) {
            return 0;
        }
    }
    return curves.red->count;
}

} // namespace

std::unique_ptr<AnimDirectionalVectorSpline> AnimDirectionalVectorSpline::merge(Curves const& curves) {
    uint32_t const samples = commonSampleCount(curves);
    // Three samples take four entries, with entry 3 a copy of entry 2, while `count` stays 3.
    Entry* const merged =
        samples != 0 ? mem::allocateArray<Entry>(mem::defaultPool(), size_t{samples} + 1, entryAlignment)
                     : nullptr;
    if (!merged) {
        return nullptr;
    }
    for (uint32_t i = 0; i < samples; ++i) {
        merged[i] = {curves.red->values[i],
                     curves.green->values[i],
                     curves.blue->values[i],
                     curves.alpha->values[i],
                     curves.scale->values[i],
                     curves.accel->values[i],
                     {}};
    }
    merged[samples] = merged[samples - 1];
    return std::unique_ptr<AnimDirectionalVectorSpline>(new AnimDirectionalVectorSpline(merged, samples));
}

AnimDirectionalVectorSpline::AnimDirectionalVectorSpline(datacompile::Input& in) {
    // Widened before the 1 is added, because the largest 32-bit count would wrap to 0; an empty
    // spline has no extra entry either.
    in.relocateArray(entries, count != 0 ? uint64_t{count} + 1 : 0);
    in.record(this);
}

AnimDirectionalVectorSpline::~AnimDirectionalVectorSpline() {
    mem::freeArray(mem::defaultPool(), entries);
}

} // namespace part
