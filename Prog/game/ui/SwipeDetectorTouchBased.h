#pragma once

#include "game/ui/ISwipeDetector.h"
#include "math/Vector.h"

#include <optional>

namespace ui {

/// Takes a touch for a swipe when it ends far from its start along one axis and near it along the other,
/// however long it took.
class SwipeDetectorTouchBased final : public ISwipeDetector {
public:
    void update(uint32_t milliseconds, InputCursorLowLevel const& cursor) override;

private:
    struct Track {
        math::Vector2 start;
        math::Vector2 last;
    };

    /// Empty between touches.
    std::optional<Track> _track;
};

} // namespace ui
