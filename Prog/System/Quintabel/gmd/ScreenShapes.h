#pragma once

#include "gfx/Color.h"
#include "math/Vector.h"

// What the screen's primitives are drawn with, in unit screen coordinates. For the thread that draws.
namespace gmd {

/// In pixels; zero without a graphics device.
math::Vector2 viewportSize();

void drawUcsLine(math::Vector2 const& from, math::Vector2 const& to, gfx::Argb color);
void drawUcsEllipse(math::Vector2 const& centre, math::Vector2 const& radii, gfx::Argb color);
void drawUcsRectangle(math::Vector2 const& from, math::Vector2 const& to, gfx::Argb color);
/// Flushes the HUD renderer, so that later lines lie over the rectangle.
void fillUcsRectangle(math::Vector2 const& from, math::Vector2 const& to, gfx::Argb color);

} // namespace gmd
