/*
 * Compares two straight distances after converting their ends to UCS.
 */
#include "game/ap/FlightPath.h"

#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {

float FlightPath::fractionAt(math::Vector2 const& pixel) const {
    math::Vector2 const startUcs = screenToUCS(start);
    float const length = math::distance(screenToUCS(finish), startUcs);
    // Distances have no sign, so a pixel behind the start gives a positive fraction too.
    return length != 0 ? math::distance(screenToUCS(pixel), startUcs) / length : 0;
}

} // namespace ap
