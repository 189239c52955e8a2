/*
 * Compares the finger's distance from the point with a scaled radius, both in pixels. The rim
 * itself still counts as a hit.
 */
#include "game/ap/touch/SphereTouch.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/drawing/ScaleFlashDrawing.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/input/Utilities.h"

namespace ap::touch {

// The drawing's scale replaces the screen's and is not multiplied by it: a radius of 40 at a
// drawing scale of 0.5 gives 20.
float SphereTouch::_scaledRadius() const {
    auto const* const scaling = drawing::ScaleFlashDrawing::of(_point->getDrawing());
    return _radius * (scaling ? scaling->getScale() : input::getScreenScale());
}

bool SphereTouch::_isHitBy(TouchRecord const& touch) const {
    return math::distance(UCSToScreen(touch.position()), _point->getScreenPos()) <= _scaledRadius();
}

} // namespace ap::touch
