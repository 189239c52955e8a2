/*
 * Turns shader text into a linked GL program. `link` keeps a fixed order: attribute locations are
 * bound first, because GL applies them when it links; then both stages are compiled and attached;
 * uniforms come last, because their locations exist only after linking. A stage or link that fails
 * logs GL's message and ends the sequence.
 */
#include "gfx/ios/Program.h"

#include "embedded/Prelude.fsh.h"
#include "embedded/Prelude.vsh.h"
#include "gfx/LogChannel.h"
#include "gfx/geo/ios/VertexBufferObject.h"
#include "ovs/Log.h"

#include <numeric>

namespace gfx::ios {
namespace {

constexpr size_t messageCapacity = 1024;

} // namespace

std::unique_ptr<Program> Program::link(ShaderSource const& source,
                                       std::span<Shader::ParamInfo const> parameters) {
    // Owns the GL name from here on, so an early null return also deletes the program.
    std::unique_ptr<Program> program(new Program);
    program->_bindAttributes();
    if (!program->_attachStage(GL_VERTEX_SHADER, embedded::Prelude_vsh, source, source.vertex) ||
        !program->_attachStage(GL_FRAGMENT_SHADER, embedded::Prelude_fsh, source, source.fragment) ||
        !program->_link(source)) {
        return nullptr;
    }
    program->_findUniforms(parameters);
    return program;
}

bool Program::_attachStage(GLenum stage, std::string_view prelude, ShaderSource const& source,
                           std::string const& text) {
    // Numbering the lines anew makes the compiler's messages fit the shader's own file.
    char const* const parts[] = {source.defines.c_str(), "\n", prelude.data(), "#line 1\n", text.c_str()};
    GLuint const shader = glCreateShader(stage);
    // Without lengths, GL reads each part up to its terminating zero, so the prelude's data must
    // end in one. The defines come first so that the prelude and the shader's text can both test
    // them.
    glShaderSource(shader, std::size(parts), parts, nullptr);
    glCompileShader(shader);

    GLint isCompiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (isCompiled) {
        glAttachShader(_name, shader);
    } else {
        // Starts empty, so the log gets a valid string even if GL writes nothing. Longer messages
        // are cut to 1023 characters.
        char message[messageCapacity] = "";
        glGetShaderInfoLog(shader, sizeof(message), nullptr, message);
        OVS_LOG_ERROR(logChannel) << "cannot compile shader " << source.name.c_str() << ": " << message;
    }
    // An attached stage lives on with its program.
    glDeleteShader(shader);
    return isCompiled;
}

void Program::_bindAttributes() {
    using geo::ios::attributeLocation;
    glBindAttribLocation(_name, attributeLocation(geo::Position, 0), "Position");
    glBindAttribLocation(_name, attributeLocation(geo::Normal, 0), "Normal");
    glBindAttribLocation(_name, attributeLocation(geo::Color, 0), "Color");

    GLint locationCount = 0;
    glGetIntegerv(GL_MAX_VERTEX_ATTRIBS, &locationCount);
    for (uint32_t set = 0; set < geo::VertexLayout::maxTexcoordSets; ++set) {
        // With 8 locations, sets 0 to 4 take 3 to 7 and the rest are skipped, because GL reports
        // an error for a location out of range.
        if (GLint const location = attributeLocation(geo::Texcoord, set); location < locationCount) {
            glBindAttribLocation(_name, location, ("Texcoord" + std::to_string(set)).c_str());
        }
    }
}

bool Program::_link(ShaderSource const& source) {
    glLinkProgram(_name);
    GLint isLinked = GL_FALSE;
    glGetProgramiv(_name, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        char message[messageCapacity] = "";
        glGetProgramInfoLog(_name, sizeof(message), nullptr, message);
        OVS_LOG_ERROR(logChannel) << "cannot link shader " << source.name.c_str() << ": " << message;
    }
    return isLinked;
}

void Program::_findUniforms(std::span<Shader::ParamInfo const> parameters) {
    auto const find = [this](char const* name) { return glGetUniformLocation(_name, name); };
    builtins = {
        .flipY = find("u_flipY"),
        .alphaThreshold = find("u_alphaThreshold"),
        .worldViewProjection = find("u_worldViewProjection"),
        .worldView = find("u_worldView"),
        .normalMatrix = find("u_normalMatrix"),
        .ambient = find("u_ambient"),
        .lightCount = find("u_lightCount"),
        .lightPlaces = find("u_lightPlaces"),
        .lightColors = find("u_lightColors"),
    };
    // `glUniform1iv` writes to the program in use, so this must come before the samplers get their
    // units. The program stays in use afterwards.
    use();
    for (Shader::ParamInfo const& parameter : parameters) {
        // A -1 is kept too, so that indices go on matching the parameters; GL ignores writes to
        // it.
        parameterLocations.push_back(find(parameter.name.c_str()));
        if (parameter.type == Shader::ParamType::Texture) {
            std::vector<GLint> units(parameter.count);
            // A texture parameter with slot 2 and count 3 reads units 2, 3 and 4.
            std::iota(units.begin(), units.end(), static_cast<GLint>(parameter.textureSlot));
            glUniform1iv(parameterLocations.back(), parameter.count, units.data());
        }
    }
}

} // namespace gfx::ios
