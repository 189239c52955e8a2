#pragma once

#include "cstl/ImageLayout.h"

namespace part {

/// One picture of a particle: a rectangle of its texture, in texels. The trims are the empty margins that an
/// atlas has cut away; they still count towards the particle's size.
struct AnimDirectionalParticleFrame {
    bool operator==(AnimDirectionalParticleFrame const&) const = default;

    float x, y;
    float width, height;
    float trimTop, trimBottom, trimLeft, trimRight;
};

IMAGE_LAYOUT(AnimDirectionalParticleFrame, 32, (width, 8), (trimTop, 16), (trimLeft, 24));

} // namespace part
