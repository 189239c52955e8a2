#pragma once

#include "math/Bounds.h"

// Closed-form intersection tests. Directions have unit length. Outputs may be null, and are written only on a
// hit.
namespace math {

/// Where the ray enters the sphere or, starting inside, leaves it.
bool intersectRaySphere(Vector3 const& origin, Vector3 const& direction, float maxDistance,
                        Sphere const& sphere, float* outDistance = nullptr, Vector3* outNormal = nullptr);

/// The same from `a` to `b`, with the hit as a fraction of the way. A segment of no length hits nothing.
bool intersectSegment(Vector3 const& a, Vector3 const& b, Sphere const& sphere, float* outFraction = nullptr,
                      Vector3* outNormal = nullptr);

bool segmentTouchesCircle2D(Vector2 const& a, Vector2 const& b, Vector2 const& centre, float radius);
bool rayTouchesCircle2D(Vector2 const& origin, Vector2 const& direction, Vector2 const& centre, float radius);

} // namespace math
