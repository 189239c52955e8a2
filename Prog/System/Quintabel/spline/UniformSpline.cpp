/*
 * Turns a key spline into evenly spaced samples and integrates them. The loaders end in
 * `loadUniformSpline`, which reads the source spline, evaluates it at `count` times and returns an
 * owned object.
 */
#include "spline/UniformSpline.h"

#include "datacompile/AutoRegister.h"
#include "mem/New.h"
#include "spline/SplineReader.h"
#include "spline/Table.h"

namespace math::spline {
namespace {

constexpr size_t sampleAlignment = 16;
/// Keys closer than this make a step.
constexpr float shortestSegment = 0.0001f;

} // namespace

DATACOMPILE_REGISTER(UniformSpline);

// `count` is used before anything here assigns it, so it must already be in place in the image;
// initialisers would wipe it out.
UniformSpline::UniformSpline(datacompile::Input& in) {
    in.relocateArray(values, count);
    in.relocateString(name);
    in.record(this);
}

// Leaves an empty spline behind, so a second call deletes only null pointers.
void UniformSpline::release() {
    delete[] values;
    delete[] name;
    *this = UniformSpline();
}

// The arrays belong to the image, so the pointers are dropped without a delete.
void UniformSpline::_Destructor() {
    values = nullptr;
    name = nullptr;
}

OwnedUniformSpline loadUniformSpline(fs::FILE_TIO_CHUNK_READER* reader, uint32_t count) {
    std::unique_ptr<KeySpline> const source = loadSplineFromStream(reader);
    if (!source) {
        return nullptr;
    }
    OwnedUniformSpline spline(new UniformSpline);
    spline->values = mem::allocateArray<float>(mem::defaultPool(), count, sampleAlignment);
    if (!spline->values) {
        return nullptr;
    }
    spline->count = count;

    // The time is accumulated rather than computed: effects are tuned to these very samples.
    float const step = 1 / static_cast<float>(count - 1);
    float time = 0;
    for (uint32_t i = 0; i < count; ++i, time += step) {
        spline->values[i] = source->evaluate(time, shortestSegment).value;
    }
    return spline;
}

OwnedUniformSpline loadSampled(fs::FILE_STREAM* stream, uint32_t count) {
    auto* const reader = fs::FILE_TIO_CHUNK_READER::Wrap(stream);
    // Without a reader nobody else would close the stream. The null reader still goes on to
    // `loadSplineFromStream`, which has to accept it.
    if (stream && !reader) {
        stream->Close();
    }
    return loadUniformSpline(reader, count);
}

float integrate(UniformSpline const* spline, float a, float b, float fallback) {
    return spline && spline->values ? integrateTableRepeating(spline->values, spline->count, a, b) : fallback;
}

} // namespace math::spline

math::spline::OwnedUniformSpline mathSplLoadBin(char const* path, uint32_t count) {
    return math::spline::loadUniformSpline(math::spline::openSplineFile(path, "mathSplLoadBin"), count);
}
