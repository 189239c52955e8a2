#pragma once

#include "gfx/Shader.h"

namespace gfx {

/// The material parameters that the source declares, laid out one after the other behind the render states. A
/// declaration of a type that materials can't hold is logged and left out.
std::vector<Shader::ParamInfo> findParameters(ShaderSource const& source);

} // namespace gfx
