#pragma once

#include "spline/KeySpline.h"
#include "spline/SplineFormat.h"

#include <cstddef>

namespace builder {

/// The bytes of a spline file: `buildSplineFile({{0, 1}, {0.5f, 2}, {1, 0}})`. The type decides how the curve
/// gets from key to key; with uniform keys their times don't count.
std::vector<std::byte>
buildSplineFile(std::vector<math::spline::KeySpline::Key> const& keys,
                math::spline::format::SplineType type = math::spline::format::LinearKeys);

} // namespace builder
