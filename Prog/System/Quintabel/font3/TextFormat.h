#pragma once

#include <cstdint>
#include <vector>

namespace font3 {

/// Movie files and scripts use these numbers. An unknown horizontal code lays out like `AlignLeft`; an
/// unknown vertical one puts all lines on top of each other.
enum Align : uint32_t {
    AlignLeft = 0,
    AlignRight = 1,
    AlignTop = 2,
    AlignBottom = 3,
    AlignCenter = 4,
    AlignJustified = 6,
};

/// All distances are in word spaces of the font.
struct TabStops {
    bool operator==(TabStops const&) const = default;

    /// The first stop that is not before `position`, or `position` itself when the stops are used up. It
    /// and the result are in the unit of `wordSpace`.
    float findStop(float position, float wordSpace) const;

    /// Each from the stop before it.
    std::vector<float> stops = {};
    /// The least that a tab advances.
    float minDistance = 0;
    /// Whether the stops start over once they are used up.
    bool repeat = false;
};

struct TextFormat {
    bool operator==(TextFormat const&) const = default;

    uint32_t hAlign = AlignLeft;
    uint32_t vAlign = AlignTop;
    /// Kept for the formatter's user; the layout ignores it.
    float factor = 1;
    TabStops tabs = {};
    bool wrap = false;
};

} // namespace font3
