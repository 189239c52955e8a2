#pragma once

#include "tools/builder/gfx/Shapes.h"

namespace samples {

struct ProfilePoint {
    float radius;
    float y;
};

/// The solid that a profile, given from the bottom up, sweeps around the Y axis. Its faces are flat.
builder::Triangles lathe(std::vector<ProfilePoint> const& profile, int sides);

builder::Triangles ball(float radius);
builder::Triangles crystal(float radius, float height);

} // namespace samples
