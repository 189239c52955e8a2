#pragma once

#include "gfx/Shader.h"

#include <GLES2/gl2.h>

namespace gfx::ios {

/// A linked GL program and the locations of its uniforms, which are -1 for those it doesn't use. Everything
/// here needs the GL lock.
class Program {
public:
    /// Null, with the compiler's messages logged, on failure. Each sampler reads the texture unit of its
    /// slot.
    static std::unique_ptr<Program> link(ShaderSource const& source,
                                         std::span<Shader::ParamInfo const> parameters);

    Program(Program const&) = delete;
    Program& operator=(Program const&) = delete;
    ~Program() { glDeleteProgram(_name); }

    void use() const { glUseProgram(_name); }

    /// The uniforms that the renderer fills.
    struct Builtins {
        GLint flipY;
        GLint alphaThreshold;
        GLint worldViewProjection;
        GLint worldView;
        GLint normalMatrix;
        GLint ambient;
        GLint lightCount;
        GLint lightPlaces;
        GLint lightColors;
    };

    Builtins builtins = {};
    /// In the order of the shader's parameters.
    std::vector<GLint> parameterLocations;

private:
    Program() : _name(glCreateProgram()) {}

    bool _attachStage(GLenum stage, std::string_view prelude, ShaderSource const& source,
                      std::string const& text);
    void _bindAttributes();
    bool _link(ShaderSource const& source);
    void _findUniforms(std::span<Shader::ParamInfo const> parameters);

    GLuint _name;
};

} // namespace gfx::ios
