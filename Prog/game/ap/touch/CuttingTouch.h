#pragma once

#include "game/ap/touch/CatchingTouch.h"

namespace ap::touch {

/// Catches a finger whose stroke in this frame meets a circle around the point, however fast. The radius is
/// in pixels on every screen.
class CuttingTouch final : public CatchingTouch {
public:
    using CatchingTouch::CatchingTouch;

private:
    bool _isHitBy(TouchRecord const& touch) const override;
};

} // namespace ap::touch
