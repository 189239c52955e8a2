/*
 * Builds the context with which an instance's root movie is drawn, from the instance's screen
 * rectangle and the size of the movie.
 */
#include "swf/RenderContext.h"

#include "swf/FlashInstance.h"

#include <algorithm>

namespace swf {

RenderContext buildRenderContext(rend::FastHUDRenderer& hud, FlashInstance& instance, Rect const& movieRect) {
    ScreenRect const& rect = instance.getRect();
    // A movie 640 pixels wide on a rectangle 0.5 wide gets 0.5 / 640, so pixel 320 lands 0.25
    // right of x0.
    float const scaleX = rect.width() / movieRect.width();
    float const scaleY = rect.height() / movieRect.height();
    auto const onScreen = [](float coordinate) { return std::clamp(coordinate, 0.0f, 1.0f); };
    return {.hud = hud,
            .instance = instance,
            .transform = {scaleX, 0, 0, scaleY, rect.x0, rect.y0},
            .clip = {onScreen(rect.x0), onScreen(rect.y0), onScreen(rect.x1), onScreen(rect.y1)},
            .depth = instance.getZCoord(),
            .baseScaleX = scaleX,
            .baseScaleY = scaleY};
}

} // namespace swf
