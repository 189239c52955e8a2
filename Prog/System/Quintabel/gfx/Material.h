#pragma once

#include "gfx/RenderState.h"
#include "gfx/Shader.h"
#include "gfx/TextureSlot.h"

namespace builder {
class MeshBuilder;
}

namespace datainstance {
class PointerTranslator;
}

namespace gfx {

/// The values that a shader draws with: a render state for each pass, parameters and textures. It comes from
/// `Shader::createMaterial`, from a data image, or from instancing. One thread uses it at a time.
///
/// Setters take the index of a parameter. They ignore one that doesn't exist or is of another kind, and
/// values beyond its end.
class Material : public cstl::HandleTarget<Material> {
public:
    explicit Material(Shader& shader);
    explicit Material(datacompile::Input& in);
    /// The copy has parameters of its own.
    Material(Material const& source, datainstance::PointerTranslator& translator);
    Material(Material const&) = delete;
    Material& operator=(Material const&) = delete;
    ~Material();

    /// Null for a stored material whose shader is unknown or has other parameters. Such a material has no
    /// parameters and draws nothing.
    Shader* getShader() const { return _shader; }

    /// The render states of the passes, followed by the parameters at the offsets that the shader gives.
    std::span<std::byte> getParameterBlock() { return {reinterpret_cast<std::byte*>(_block), _blockBytes()}; }
    std::span<std::byte const> getParameterBlock() const {
        return {reinterpret_cast<std::byte const*>(_block), _blockBytes()};
    }

    /// A pass that doesn't exist stands for the last.
    RenderState& renderState(uint32_t pass = PassCommon);
    RenderState const& renderState(uint32_t pass = PassCommon) const;

    /// Render queues draw transparent materials last, from far to near.
    bool isTransparent() const { return _isTransparent != 0; }
    void setTransparent(bool transparent) { _isTransparent = transparent; }

    /// Both ignore ASCII case. The second gives -1, with an error logged, for an unknown name.
    bool hasParameter(char const* name) const;
    int getValidIndex(char const* name) const;

    void setFloats(int index, float const* values, uint32_t count);
    void setVector4(int index, math::Vector4 const* values, uint32_t count);
    void setVector4(int index, math::Vector4 const& value) { setVector4(index, &value, 1); }
    void setMatrices(int index, math::Matrix44 const* matrices, uint32_t count);
    /// Supplies the fourth column.
    void setAffineMatrices(int index, math::Matrix43 const* matrices, uint32_t count);

    /// Without a texture, or once it has been destroyed, the shader samples white.
    void setTexture(int index, tex::Texture* texture);
    /// Keeps the texture's file loaded.
    void setTextureRef(int index, datamng::ExtPointerData const& texture);
    void setSamplerState(int index, SamplerState state);
    std::span<TextureSlot const> getTextures() const { return {_textures, _textureCount}; }

    /// See `Shader::apply`.
    bool apply(uint32_t pass = PassCommon) const { return _shader && _shader->apply(*this, pass); }

    /// Image hooks.
    bool _Validator() const;
    void _PostCreator();

private:
    friend builder::MeshBuilder;

    size_t _blockBytes() const { return _blockWords * sizeof(uint32_t); }
    Shader::ParamInfo const* _parameter(int index, bool isTexture) const;
    void _write(int index, size_t offset, void const* values, size_t size);

    Shader* _shader;
    uint32_t* _block;
    TextureSlot* _textures;
    char const* _shaderName;
    uint16_t _blockWords;
    uint8_t _textureCount;
    uint8_t _isTransparent;
};

} // namespace gfx
