/*
 * Scans GLSL text line by line for uniforms and gives each one that a material can hold a place in
 * the parameter block. The vertex text is read before the fragment text into the same list, so
 * offsets and texture slots run on from one stage to the next. This is no GLSL parser: a
 * declaration is found only when `uniform` is the first word of its line.
 */
#include "gfx/ShaderParameters.h"

#include "gfx/LogChannel.h"
#include "ovs/Log.h"

#include <algorithm>
#include <charconv>

namespace gfx {
namespace {

using ParamInfo = Shader::ParamInfo;
using ParamType = Shader::ParamType;

struct GlslType {
    std::string_view name;
    ParamType type;
    uint32_t bytes;
};

constexpr GlslType glslTypes[] = {
    {"float", ParamType::Float, 4},   {"vec2", ParamType::Vector2, 8}, {"vec3", ParamType::Vector3, 12},
    {"vec4", ParamType::Vector4, 16}, {"mat4", ParamType::Matrix, 64}, {"sampler2D", ParamType::Texture, 4},
};

constexpr std::string_view rendererPrefix = "u_";

/// Takes the next piece off the front of `text`; empty at its end.
std::string_view takeToken(std::string_view& text, std::string_view separators) {
    // At the end of the text the search gives `npos`, which `min` turns into the remaining size;
    // the token is then empty.
    text.remove_prefix(std::min(text.find_first_not_of(separators), text.size()));
    std::string_view const token = text.substr(0, text.find_first_of(separators));
    text.remove_prefix(token.size());
    return token;
}

class ParameterList {
public:
    void addDeclarationsOf(std::string_view text) {
        while (!text.empty()) {
            std::string_view const line = takeToken(text, "\n");
            _addDeclaration(line.substr(0, line.find(';')));
        }
    }

    std::vector<ParamInfo> parameters;

private:
    void _addDeclaration(std::string_view line) {
        // Brackets separate words like blanks do, so `uniform vec4 rows[3]` splits into `uniform`,
        // `vec4`, `rows` and `3`.
        auto const nextWord = [&line] { return takeToken(line, " \t[]"); };
        if (nextWord() != "uniform") {
            return;
        }
        std::string_view typeName = nextWord();
        if (typeName == "lowp" || typeName == "mediump" || typeName == "highp") {
            typeName = nextWord();
        }
        std::string const name(nextWord());
        // A uniform that both stages declare is one parameter, so only its first declaration takes
        // up space.
        if (name.starts_with(rendererPrefix) || std::ranges::count(parameters, name, &ParamInfo::name) != 0) {
            return;
        }
        auto const type = std::ranges::find(glslTypes, typeName, &GlslType::name);
        // The narrow type sets the limit: a length of 256 is out of range for `from_chars` and
        // ends in the error below, as does a length given by a macro name.
        uint8_t count = 1;
        std::string_view const length = nextWord();
        if (type == std::end(glslTypes) ||
            (!length.empty() && std::from_chars(length.begin(), length.end(), count).ec != std::errc())) {
            OVS_LOG_ERROR(logChannel) << "materials cannot hold the shader parameter " << name.c_str();
            return;
        }
        // With `vec4 a`, `sampler2D b[2]` and `float c`, `a` lies at `renderStateBytes`, `b` 16
        // bytes further with slots 0 and 1, and `c` at 24 with a slot number of 2 that means
        // nothing for a float.
        parameters.push_back({name, type->type, count, _nextOffset, count * type->bytes, _nextSlot});
        _nextOffset += count * type->bytes;
        _nextSlot += type->type == ParamType::Texture ? count : 0;
    }

    uint32_t _nextOffset = renderStateBytes;
    uint32_t _nextSlot = 0;
};

} // namespace

std::vector<ParamInfo> findParameters(ShaderSource const& source) {
    ParameterList list;
    list.addDeclarationsOf(source.vertex);
    list.addDeclarationsOf(source.fragment);
    // A member of a local isn't moved implicitly on return, so without `std::move` the vector
    // would be copied.
    return std::move(list.parameters);
}

} // namespace gfx
