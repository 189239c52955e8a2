/*
 * Keeps the values for one shader in a block of 32-bit words, render states first and parameters
 * after them, with the textures in an array of their own. Setters find their parameter through
 * `_parameter`, which turns away wrong indices and kinds, and then write to the block or to a
 * texture slot. A material loaded from an image has no shader until `_PostCreator` finds one by
 * name whose sizes match.
 */
#include "gfx/Material.h"

#include "datacompile/AutoRegister.h"
#include "gfx/LogChannel.h"
#include "gfx/ShaderManager.h"
#include "ovs/Log.h"

#include <algorithm>
#include <memory>

DATACOMPILE_REGISTER(gfx::Material);

namespace gfx {

Material::Material(Shader& shader)
    : _shader(&shader),
      _shaderName(shader.getName()),
      _blockWords(shader.getParameterBytes() / sizeof(uint32_t)),
      _textureCount(shader.getTextureCount()),
      _isTransparent(false) {
    // Zeroed, so a parameter that nobody sets reads as zero. Render states and samplers have other
    // defaults, which are written over the zeros below.
    _block = new uint32_t[_blockWords]();
    _textures = new TextureSlot[_textureCount];
    std::uninitialized_default_construct_n(reinterpret_cast<RenderState*>(_block), size_t{PassCount});
    for (Shader::ParamInfo const& parameter : shader.getParameters()) {
        if (parameter.type == Shader::ParamType::Texture) {
            // A texture parameter's part of the block holds sampler states, one word for each
            // element. Offsets are in bytes, so 64 means word 16.
            std::fill_n(_block + parameter.byteOffset / sizeof(uint32_t), parameter.count, defaultSampler);
        }
    }
}

Material::Material(datacompile::Input& in) : _shader(nullptr) {
    // A field that is moved or resized in the header has to be matched here. The counts used below
    // are not set by this constructor, so they must already be in place.
    IMAGE_LAYOUT(Material, 20, (_block, 4), (_textures, 8), (_shaderName, 12), (_blockWords, 16));
    in.relocateArray(_block, _blockWords);
    in.relocateArray(_textures, _textureCount);
    in.relocateString(_shaderName);
    in.record(this);
}

// The block and the textures are duplicated, while the shader and the text of its name are shared.
Material::Material(Material const& source, datainstance::PointerTranslator&)
    : _shader(source._shader),
      _block(new uint32_t[source._blockWords]),
      _textures(new TextureSlot[source._textureCount]),
      _shaderName(source._shaderName),
      _blockWords(source._blockWords),
      _textureCount(source._textureCount),
      _isTransparent(source._isTransparent) {
    std::copy_n(source._block, _blockWords, _block);
    std::copy_n(source._textures, _textureCount, _textures);
}

Material::~Material() {
    // The name is not freed, because the material only points to it.
    delete[] _textures;
    delete[] _block;
}

RenderState& Material::renderState(uint32_t pass) {
    // The states lie at the head of the block, indexed by pass. The block's length is not checked
    // here; for loaded materials `_Validator` does that.
    return reinterpret_cast<RenderState*>(_block)[std::min<uint32_t>(pass, PassCount - 1)];
}

RenderState const& Material::renderState(uint32_t pass) const {
    return const_cast<Material*>(this)->renderState(pass);
}

bool Material::hasParameter(char const* name) const {
    return _shader && _shader->findParameter(name) >= 0;
}

int Material::getValidIndex(char const* name) const {
    int const index = _shader ? _shader->findParameter(name) : -1;
    if (index < 0) {
        OVS_LOG_ERROR(logChannel) << "shader " << _shaderName << " has no parameter " << name;
    }
    return index;
}

void Material::setFloats(int index, float const* values, uint32_t count) {
    _write(index, 0, values, count * sizeof(float));
}

void Material::setVector4(int index, math::Vector4 const* values, uint32_t count) {
    _write(index, 0, values, count * sizeof(math::Vector4));
}

void Material::setMatrices(int index, math::Matrix44 const* matrices, uint32_t count) {
    _write(index, 0, matrices, count * sizeof(math::Matrix44));
}

void Material::setAffineMatrices(int index, math::Matrix43 const* matrices, uint32_t count) {
    for (uint32_t i = 0; i < count; ++i) {
        // Widened and written one at a time, so matrix 2 starts two full matrices into the
        // parameter.
        math::Matrix44 const full = math::toMatrix44(matrices[i]);
        _write(index, i * sizeof(full), &full, sizeof(full));
    }
}

void Material::setTexture(int index, tex::Texture* texture) {
    if (Shader::ParamInfo const* const parameter = _parameter(index, true)) {
        _textures[parameter->textureSlot].set(texture);
    }
}

void Material::setTextureRef(int index, datamng::ExtPointerData const& texture) {
    if (Shader::ParamInfo const* const parameter = _parameter(index, true)) {
        _textures[parameter->textureSlot].set(texture);
    }
}

void Material::setSamplerState(int index, SamplerState state) {
    if (Shader::ParamInfo const* const parameter = _parameter(index, true)) {
        // The state goes into the block, apart from the texture itself, which sits in `_textures`.
        _block[parameter->byteOffset / sizeof(uint32_t)] = state;
    }
}

bool Material::_Validator() const {
    return _shaderName && _blockBytes() >= renderStateBytes;
}

void Material::_PostCreator() {
    // Tools read materials without any shaders.
    Shader* const shader =
        ShaderManager::instance() ? ShaderManager::instance()->getShader(_shaderName) : nullptr;
    // The setters write at the shader's offsets, which would land in the wrong place, or outside
    // the block, if the sizes differed. On a mismatch `_shader` stays null, as the constructor
    // left it.
    if (shader &&
        (shader->getParameterBytes() != _blockBytes() || shader->getTextureCount() != _textureCount)) {
        OVS_LOG_ERROR(logChannel) << "a material was built for another version of shader " << _shaderName;
        return;
    }
    _shader = shader;
}

Shader::ParamInfo const* Material::_parameter(int index, bool isTexture) const {
    // The cast makes a negative index huge, so the -1 of `getValidIndex` fails the same test as an
    // index past the end.
    if (!_shader || static_cast<size_t>(index) >= _shader->getParameters().size()) {
        return nullptr;
    }
    Shader::ParamInfo const& parameter = _shader->getParameters()[index];
    // A parameter with a count of 0 is treated as missing.
    return parameter.count != 0 && (parameter.type == Shader::ParamType::Texture) == isTexture ? &parameter
                                                                                               : nullptr;
}

void Material::_write(int index, size_t offset, void const* values, size_t size) {
    Shader::ParamInfo const* const parameter = _parameter(index, false);
    // The offset is tested first, because the subtraction below would wrap round if it were larger
    // than the size. With 64 bytes in the parameter, 32 bytes at offset 48 are cut to 16.
    if (parameter && size != 0 && offset < parameter->byteSize) {
        std::memcpy(&getParameterBlock()[parameter->byteOffset + offset], values,
                    std::min<size_t>(size, parameter->byteSize - offset));
    }
}

} // namespace gfx
