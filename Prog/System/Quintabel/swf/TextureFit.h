#pragma once

#include "swf/Shape.h"

namespace swf {

/// Turns the stored texture coordinates of a triangle list into normalised ones for a texture of this size.
/// A vertex beyond the record's region is pulled back to its edge, and its position moves with it so that the
/// picture stays where it was. The first triangle says how texels lie on the screen; if it covers no texels,
/// the positions stay.
void fitToTexture(std::span<Shape::Vertex> vertices, Shape::Texture const& texture, float width,
                  float height);

} // namespace swf
