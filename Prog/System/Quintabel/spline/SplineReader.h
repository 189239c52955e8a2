#pragma once

#include "fs/FileTioChunkReader.h"
#include "spline/KeySpline.h"

/// Reads a spline file, and closes `reader` whatever comes of it. Null for a damaged file, which is logged,
/// and for one without keys.
std::unique_ptr<math::spline::KeySpline> loadSplineFromStream(fs::FILE_TIO_CHUNK_READER* reader);

/// The same for a file of `fs::System`.
std::unique_ptr<math::spline::KeySpline> loadSplineBin(char const* path);

namespace math::spline {

/// Null, with an error in the log under the name of `operation`, when `fs::System` cannot open the file.
fs::FILE_TIO_CHUNK_READER* openSplineFile(char const* path, char const* operation);

} // namespace math::spline
