#pragma once

#include "game/ap/touch/SphereTouch.h"

namespace ap::touch {

/// Also catches a finger that comes a little late: a chain of shrinking circles trails the point.
class SphereTouchTail final : public SphereTouch {
public:
    using SphereTouch::SphereTouch;

private:
    bool _isHitBy(TouchRecord const& touch) const override;
};

} // namespace ap::touch
