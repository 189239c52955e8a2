#pragma once

#include "gmd/Wire.h"

// The geometry of the world's primitives. Each name tells whether the wire is then a strip or a list of
// lines.
namespace gmd {

void addBoxLines(Wire& wire, math::Matrix43 const& transform, math::Vector3 const& halfExtents);
/// Half meridians from the top to the bottom, joined through the axis.
void addEllipsoidStrip(Wire& wire, math::Vector3 const& centre, math::Vector3 const& radii);
void addCylinderStrip(Wire& wire, math::Vector3 const& base, float radius, float height);
void addConeStrip(Wire& wire, math::Vector3 const& base, float radius, float height);
/// A ball when the ends all but coincide.
void addCapsuleLines(Wire& wire, math::Vector3 const& from, math::Vector3 const& to, float radius);

} // namespace gmd
