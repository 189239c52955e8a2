#pragma once

#include "game/ui/ISwipeDetector.h"
#include "math/Vector.h"

namespace ui {

/// Takes a touch for a swipe when it ends far from its start along one axis and near it along the other,
/// however long it took.
class SwipeDetectorTouchBased final : public ISwipeDetector {
public:
    void update(uint32_t milliseconds, InputCursor const& cursor) override;

private:
    math::Vector2 _start = math::v2Zero;
    math::Vector2 _last = math::v2Zero;
};

} // namespace ui
