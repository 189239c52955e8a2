#pragma once

#include "gfx/RenderState.h"
#include "gfx/ShaderSource.h"
#include "math/Matrix.h"

#include <memory>
#include <span>
#include <vector>

namespace cam {
class Camera;
}

namespace gfx {

class Material;

namespace ios {
class Program;
}

/// A GL program and the parameters that its materials carry. It is compiled when it first draws, so it can be
/// made and asked about without GL.
///
/// To draw, call `apply`, `setCamera` and `setTransform` in any order. Code that may run while another thread
/// draws with the same shader holds an `oes20::Lock` from there to its draw call.
class Shader {
public:
    enum class ParamType : uint8_t { Float, Vector2, Vector3, Vector4, Matrix, Texture };

    struct ParamInfo {
        std::string name;
        ParamType type;
        uint32_t count;
        /// Where its values lie in a material's parameter block. Those of a texture are its sampler words.
        uint32_t byteOffset;
        uint32_t byteSize;
        /// For a texture, the first of its slots in a material.
        uint32_t textureSlot;
    };

    explicit Shader(ShaderSource source);
    ~Shader();

    char const* getName() const { return _source.name.c_str(); }

    std::span<ParamInfo const> getParameters() const { return _parameters; }
    /// Ignores ASCII case; -1 when there is none.
    int findParameter(char const* name) const;
    uint32_t getParameterBytes() const { return _parameterBytes; }
    uint32_t getTextureCount() const { return _textureCount; }

    /// With the default state in each pass, all values 0 and no textures. The shader must outlive it.
    std::unique_ptr<Material> createMaterial();

    /// Selects the program, and sets the state, the textures and the parameters of one of its materials.
    /// False when the program doesn't compile; then draw nothing.
    bool apply(Material const& material, uint32_t pass);
    /// Hands over what is the same for all that one camera sees: the current `Lighting`.
    void setCamera(cam::Camera const& camera);
    void setTransform(math::Matrix43 const& world, cam::Camera const& camera);

    /// Compiles and links now, unless that has been tried. A failure is logged once.
    bool prepare();
    /// Frees the GL program, until it is needed again.
    void unload();

private:
    bool _use();

    ShaderSource _source;
    std::vector<ParamInfo> _parameters;
    uint32_t _parameterBytes;
    uint32_t _textureCount = 0;
    std::unique_ptr<ios::Program> _program;
    bool _hasFailed = false;
};

} // namespace gfx
