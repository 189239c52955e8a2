#pragma once

#include <array>

namespace sound2 {

/// What nodes hand down to their voices. All three add up along the node tree.
enum Property {
    LowPass, ///< -100 to 100
    Pitch,   ///< in cents
    Volume,  ///< in decibels
};

inline constexpr Property allProperties[] = {LowPass, Pitch, Volume};

struct Properties : std::array<float, std::size(allProperties)> {
    Properties operator+(Properties const& other) const {
        Properties sum = *this;
        for (Property property : allProperties) {
            sum[property] += other[property];
        }
        return sum;
    }
};

} // namespace sound2
