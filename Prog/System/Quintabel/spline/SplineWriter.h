#pragma once

#include "fs/FileTioChunkWriter.h"
#include "spline/KeySpline.h"
#include "spline/SplineFormat.h"

#include <span>

namespace math::spline {

struct UniformSpline;

/// Writes a whole spline file. Uniform keys are stored without their times, and no key with its mode.
void writeSpline(fs::FILE_TIO_CHUNK_WRITER& writer, format::SplineType type,
                 std::span<KeySpline::Key const> keys);

} // namespace math::spline

/// Saves the samples as uniform keys through `fs::System`. Their number must be a multiple of 4, and not 0.
bool mathSplSaveBin(math::spline::UniformSpline const* spline, char const* path);

/// There is no text format: this logs an error and answers false.
bool mathSplSaveTxt(math::spline::UniformSpline const* spline, char const* path);
