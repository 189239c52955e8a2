#pragma once

#include "game/ap/touch/CatchingTouch.h"

namespace ap::touch {

/// Catches a finger inside a circle around the point.
class SphereTouch : public CatchingTouch {
public:
    using CatchingTouch::CatchingTouch;

protected:
    /// In pixels. It scales with a drawing that flies in depth, and otherwise with the screen.
    float _scaledRadius() const;

private:
    bool _isHitBy(TouchRecord const& touch) const override;
};

} // namespace ap::touch
