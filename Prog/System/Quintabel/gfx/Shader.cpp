/*
 * Links a program when it is first needed and feeds it uniforms in three steps: a material's
 * state, textures and parameters, then the lighting, then the matrices of one object. Each step
 * takes the GL lock and makes the program current itself, and gives up if linking failed.
 * Unloading drops the program but keeps the source and the parameter list, from which the next use
 * links it again.
 */
#include "gfx/Shader.h"

#include "cam/Camera.h"
#include "gfx/Material.h"
#include "gfx/ShaderParameters.h"
#include "gfx/StateManager.h"
#include "gfx/ios/Program.h"
#include "gfx/light/Lighting.h"
#include "gfx/tex/CommonTexture.h"
#include "str/CString.h"

#include <array>

namespace gfx {
namespace {

namespace oes20 = ios::oes20;

// The count is in array elements, not floats. GL ignores a location of -1, so a parameter without
// a place in the program needs no check.
void uploadParameter(GLint location, Shader::ParamInfo const& parameter, std::byte const* block) {
    auto const* const values = reinterpret_cast<float const*>(block + parameter.byteOffset);
    switch (parameter.type) {
    case Shader::ParamType::Float:
        return glUniform1fv(location, parameter.count, values);
    case Shader::ParamType::Vector2:
        return glUniform2fv(location, parameter.count, values);
    case Shader::ParamType::Vector3:
        return glUniform3fv(location, parameter.count, values);
    case Shader::ParamType::Vector4:
        return glUniform4fv(location, parameter.count, values);
    case Shader::ParamType::Matrix:
        return glUniformMatrix4fv(location, parameter.count, GL_FALSE, values);
    case Shader::ParamType::Texture:
        // These have no values in the block; bindTextures puts them on their units.
        return;
    }
}

void bindTextures(std::span<TextureSlot const> slots) {
    for (size_t unit = 0; unit < slots.size(); ++unit) {
        tex::Texture const* texture = slots[unit].get();
        // An empty slot, or a texture that has no GL object at the moment, is replaced by white,
        // which leaves a colour multiplied by it unchanged.
        if (!texture || texture->getGlName() == 0) {
            texture = tex::CommonTexture::instance()->getWhiteTexture();
        }
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D, texture->getGlName());
    }
}

float alphaThreshold(AlphaTestState state) {
    // No alpha lies below -1, so a disabled test drops nothing. 0x180 gives 128 / 255, about
    // 0.502.
    return state & alphaTestEnableBit ? static_cast<float>(state & alphaTestThresholdMask) / 255 : -1;
}

/// Keeps normals upright on a surface that is scaled unevenly: the inverse transpose, but for its length.
std::array<float, 9> normalMatrix(math::Matrix43 const& m) {
    // The cross products are the cofactors of the three axes; divided by the determinant they form
    // the inverse transpose. With the X axis scaled by 2, they are (1, 0, 0), (0, 2, 0) and (0, 0,
    // 2), the determinant is 2, and the result scales X by 0.5 and leaves Y and Z alone.
    math::Vector3 const x = math::cross(m.rows[1], m.rows[2]);
    math::Vector3 const y = math::cross(m.rows[2], m.rows[0]);
    math::Vector3 const z = math::cross(m.rows[0], m.rows[1]);
    float const determinant = math::dot(m.rows[0], x);
    std::array elements = {x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z};
    for (float& element : elements) {
        // A flattened matrix has determinant 0 and keeps the plain cross products. For a mirrored
        // one, the negative determinant also turns the signs round.
        element = determinant != 0 ? element / determinant : element;
    }
    return elements;
}

} // namespace

Shader::Shader(ShaderSource source)
    : _source(std::move(source)), _parameters(findParameters(_source)), _parameterBytes(renderStateBytes) {
    for (ParamInfo const& parameter : _parameters) {
        _parameterBytes += parameter.byteSize;
        // A texture array takes one slot for each element.
        _textureCount += parameter.type == ParamType::Texture ? parameter.count : 0;
    }
}

Shader::~Shader() {
    unload();
}

int Shader::findParameter(char const* name) const {
    // A null name gives -1, like an unknown one. Of several matches, the first wins.
    for (size_t i = 0; name && i < _parameters.size(); ++i) {
        if (str::equalsI(_parameters[i].name, name)) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

std::unique_ptr<Material> Shader::createMaterial() {
    return std::make_unique<Material>(*this);
}

bool Shader::apply(Material const& material, uint32_t pass) {
    oes20::Lock const lock;
    // The block of another shader's material is laid out for other parameters.
    if (material.getShader() != this || !_use()) {
        return false;
    }
    RenderState const& state = material.renderState(pass);
    StateManager& states = *StateManager::instance();
    states.set(state);
    // Depends on the current target, so it is sent anew each time.
    glUniform1f(_program->builtins.flipY, states.isTargetFlipped() ? -1 : 1);
    glUniform1f(_program->builtins.alphaThreshold, alphaThreshold(state.alphaTest));

    bindTextures(material.getTextures());
    for (size_t i = 0; i < _parameters.size(); ++i) {
        uploadParameter(_program->parameterLocations[i], _parameters[i], material.getParameterBlock().data());
    }
    return true;
}

void Shader::setCamera(cam::Camera const&) {
    oes20::Lock const lock;
    // A program without the ambient uniform counts as unlit and gets none of the light values.
    if (!_use() || _program->builtins.ambient < 0) {
        return;
    }
    // The lights are in view space already, and the matrices go with each object.
    light::Lighting const& lighting = light::Lighting::current();
    glUniform3fv(_program->builtins.ambient, 1, &lighting.ambient.x);
    glUniform1i(_program->builtins.lightCount, static_cast<GLint>(lighting.count));
    glUniform4fv(_program->builtins.lightPlaces, lighting.count, &lighting.places[0].x);
    glUniform4fv(_program->builtins.lightColors, lighting.count, &lighting.colors[0].x);
}

void Shader::setTransform(math::Matrix43 const& world, cam::Camera const& camera) {
    oes20::Lock const lock;
    if (!_use()) {
        return;
    }
    // GL reads our rows as columns, which is just what its column vectors need.
    ios::Program::Builtins const& builtins = _program->builtins;
    glUniformMatrix4fv(builtins.worldViewProjection, 1, GL_FALSE,
                       math::mulAffine(world, camera.getViewProjection()).data());
    // The normal matrix is derived from this one, so a program without a world-view uniform gets
    // neither.
    if (builtins.worldView >= 0) {
        math::Matrix43 const worldView = world * camera.getViewMatrix();
        glUniformMatrix4fv(builtins.worldView, 1, GL_FALSE, math::toMatrix44(worldView).data());
        glUniformMatrix3fv(builtins.normalMatrix, 1, GL_FALSE, normalMatrix(worldView).data());
    }
}

bool Shader::prepare() {
    oes20::Lock const lock;
    // A failure is remembered, so a source that doesn't link isn't tried again at every draw.
    // Unloading leaves that mark in place.
    if (!_program && !_hasFailed) {
        _program = ios::Program::link(_source, _parameters);
        _hasFailed = !_program;
    }
    return !_hasFailed;
}

void Shader::unload() {
    oes20::Lock const lock;
    _program.reset();
}

bool Shader::_use() {
    if (!prepare()) {
        return false;
    }
    // The glUniform calls write to the current program, so this must come before them, with the
    // caller holding the lock throughout.
    _program->use();
    return true;
}

} // namespace gfx
