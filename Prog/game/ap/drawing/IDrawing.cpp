/*
 * Tells the point that an animation has ended; a loose drawing has no point to tell.
 */
#include "game/ap/drawing/IDrawing.h"

#include "game/ap/ActionPoint.h"

namespace ap {

void IDrawing::_reportFinished() const {
    if (_point) {
        _point->onDrawingFinished();
    }
}

} // namespace ap
