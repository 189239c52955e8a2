#pragma once

#include "cstl/WeakHandle.h"
#include "luax/Table.h"

namespace vfx {

/// A curve whose keys lie in two Lua tables, which scripts may go on changing. UI thread only.
struct SplineTable : cstl::HandleTarget<SplineTable> {
    SplineTable(luax::Table const& places, luax::Table const& values) : x(places), y(values) {}

    /// Straight lines from (0, 0) through the keys, and 0 beyond the last. What is no number reads as 0.
    float valueAt(float t) const;

    /// In rising order.
    luax::Table x;
    luax::Table y;
};

} // namespace vfx
