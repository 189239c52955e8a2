#pragma once

#include "cstl/Singleton.h"
#include "gfx/ResourceUnloader.h"
#include "gfx/Shader.h"

namespace gfx {

/// Owns the shaders, by name. It needs no GL until one of them draws. Register on the UI thread while no
/// other thread draws.
class ShaderManager final : public cstl::Singleton<ShaderManager>, private IUnloadableResource {
public:
    static constexpr size_t capacity = 1024;

    ShaderManager();
    ~ShaderManager();

    /// Only its name is kept; the shaders themselves come through `registerShader`.
    void setDescriptionFile(std::string path) { _descriptionFile = std::move(path); }
    std::string const& getDescriptionFile() const { return _descriptionFile; }

    /// False when the name is taken; and, with an error logged, when the table is full.
    bool registerShader(ShaderSource source);
    /// For one text that holds both stages.
    bool registerShader(char const* name, void const* source, unsigned int length);

    /// Null, with an error logged, when none has this name.
    Shader* getShader(char const* name) const;

    /// A new material of that shader; null without it, or without a manager.
    static std::unique_ptr<Material> createMaterial(char const* shaderName);

private:
    int unload() override;
    int reload() override;
    Shader* _find(std::string_view name) const;

    std::string _descriptionFile;
    std::vector<std::unique_ptr<Shader>> _shaders;
};

} // namespace gfx
