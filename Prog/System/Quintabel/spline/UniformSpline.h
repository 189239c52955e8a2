#pragma once

#include "cstl/ImageLayout.h"
#include "fs/FileTioChunkReader.h"

namespace math::spline {

/// A curve over [0, 1] as evenly spaced samples, for the functions of "spline/Table.h". It is an image type.
/// One in an image owns nothing; one that was loaded from a spline file owns its arrays until `release`.
struct UniformSpline {
    UniformSpline() : count(0), values(nullptr), name(nullptr) {}
    explicit UniformSpline(datacompile::Input& in);

    /// Deletes both arrays, which came from `new[]`.
    void release();
    void _Destructor();

    uint32_t count;
    float* values;
    /// Of the source; may be null.
    char* name;
};

IMAGE_LAYOUT(UniformSpline, 12, (count, 0), (values, 4), (name, 8));

struct UniformSplineDeleter {
    void operator()(UniformSpline* spline) const {
        spline->release();
        delete spline;
    }
};

using OwnedUniformSpline = std::unique_ptr<UniformSpline, UniformSplineDeleter>;

/// Reads a spline file and samples it `count` times. Closes the reader or stream whatever comes of it.
/// Null when the file holds no spline, and for a count of 0.
OwnedUniformSpline loadUniformSpline(fs::FILE_TIO_CHUNK_READER* reader, uint32_t count);
OwnedUniformSpline loadSampled(fs::FILE_STREAM* stream, uint32_t count);

/// The integral over [a, b] with the curve repeating; `fallback` when there is no spline, or it has no
/// samples.
float integrate(UniformSpline const* spline, float a, float b, float fallback);

} // namespace math::spline

/// `loadUniformSpline` for a file of `fs::System`.
math::spline::OwnedUniformSpline mathSplLoadBin(char const* path, uint32_t count);
