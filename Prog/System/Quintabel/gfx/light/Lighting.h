#pragma once

#include "math/Vector.h"

#include <cstdint>

namespace gfx::light {

/// The light that shaders receive, in view space. By default it shows surfaces in their own colours.
struct Lighting {
    /// The size of the arrays in shaders/LitTextured.vsh.
    static constexpr uint32_t maxLights = 8;

    /// That of the calling thread's context. `Shader::setCamera` reads it.
    static Lighting& current();

    math::Vector4 ambient{1, 1, 1, 0};
    uint32_t count = 0;
    /// A position with w = 1, or the direction towards the light with w = 0.
    math::Vector4 places[maxLights] = {};
    /// The colour, with the inverse of the range in w.
    math::Vector4 colors[maxLights] = {};
};

} // namespace gfx::light
