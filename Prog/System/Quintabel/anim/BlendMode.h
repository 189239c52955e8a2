#pragma once

#include <cstdint>

namespace anim {

/// What a blend of two poses leads to from the first, as its weight grows to 1.
enum class BlendMode : uint32_t {
    /// The second pose.
    BLEND,
    /// The first with the second on top.
    ADD,
    /// The first with the second taken off.
    SUBTRACT
};

} // namespace anim
