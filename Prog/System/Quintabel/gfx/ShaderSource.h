#pragma once

#include <string>

namespace gfx {

/// The GLSL ES text of a shader. Each stage is compiled behind `defines` and the prelude of its stage (see
/// shaders/Prelude.vsh and .fsh), which defines VERTEX_STAGE or FRAGMENT_STAGE.
///
/// Every line of the form `uniform [precision] type name[count];` declares a material parameter, in the order
/// of the text. Names that start with "u_" are the renderer's own instead.
struct ShaderSource {
    std::string name;
    std::string vertex;
    std::string fragment;
    std::string defines = {};
};

} // namespace gfx
