#pragma once

#include "gfx/ShaderSource.h"

#include <vector>

namespace gfx {

/// The shader of meshes. Its parameters:
/// - "diffuseTexture" times "diffuseColor" is the surface's colour;
/// - "addAmbient" is added to the light that falls on it;
/// - "animColor" replaces the lit colour, by the share that its fourth component gives.
inline constexpr char const* meshShaderName = "LitTextured";

std::vector<ShaderSource> builtinShaders();

/// Gives them to the shader manager.
void registerBuiltinShaders();

} // namespace gfx
