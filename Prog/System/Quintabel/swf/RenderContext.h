#pragma once

#include "swf/Geometry.h"

namespace rend {
class FastHUDRenderer;
}

namespace swf {

class FlashInstance;

/// What a character needs to know of the movies above it in order to draw itself.
struct RenderContext {
    rend::FastHUDRenderer& hud;
    FlashInstance& instance;
    /// From the character's own pixels to fractions of the viewport.
    Matrix transform;
    /// The instance's rectangle, cut to the viewport. Triangle lists wholly outside it are left out.
    ScreenRect clip;
    float depth;
    /// `transform.a` and `transform.d` at the root, against which texts measure how much they are enlarged.
    float baseScaleX;
    float baseScaleY;
};

/// The context of an instance's root movie. Movie pixel (0, 0) lands on the corner of the instance's
/// rectangle, wherever `movieRect` starts.
RenderContext buildRenderContext(rend::FastHUDRenderer& hud, FlashInstance& instance, Rect const& movieRect);

} // namespace swf
