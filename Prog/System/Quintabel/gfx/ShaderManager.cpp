/*
 * Keeps a list of shaders that callers look up by name, and hands out materials made from them.
 * Nothing here takes an entry out before the manager itself goes, so a `Shader*` from a lookup
 * holds until then. The manager is listed with `ResourceUnloader` for its whole life; an unload
 * frees the GL programs but keeps the entries.
 */
#include "gfx/ShaderManager.h"

#include "gfx/LogChannel.h"
#include "gfx/Material.h"
#include "ovs/Log.h"

#include <algorithm>

namespace gfx {

ShaderManager::ShaderManager() {
    ResourceUnloader::addResource(this);
}

ShaderManager::~ShaderManager() {
    ResourceUnloader::removeResource(this);
}

bool ShaderManager::registerShader(ShaderSource source) {
    if (_find(source.name)) {
        return false;
    }
    if (_shaders.size() == capacity) {
        OVS_LOG_ERROR(logChannel) << "registerShader(): no room for " << source.name.c_str();
        return false;
    }
    _shaders.push_back(std::make_unique<Shader>(std::move(source)));
    return true;
}

bool ShaderManager::registerShader(char const* name, void const* source, unsigned int length) {
    // Both stages get the whole text, and the macro that each prelude defines selects the part to
    // compile. `length` bounds the text, so it needs no terminating zero.
    std::string const text(static_cast<char const*>(source), length);
    return registerShader({name, text, text});
}

Shader* ShaderManager::getShader(char const* name) const {
    Shader* const shader = _find(name);
    if (!shader) {
        OVS_LOG_ERROR(logChannel) << "getShader(): shader is not preloaded: " << name;
    }
    return shader;
}

std::unique_ptr<Material> ShaderManager::createMaterial(char const* shaderName) {
    Shader* const shader = instance() ? instance()->getShader(shaderName) : nullptr;
    return shader ? shader->createMaterial() : nullptr;
}

int ShaderManager::unload() {
    for (auto const& shader : _shaders) {
        shader->unload();
    }
    return 0;
}

int ShaderManager::reload() {
    // Each is compiled again when it next draws.
    return 0;
}

Shader* ShaderManager::_find(std::string_view name) const {
    // Compares the text of the names, and case counts, unlike in `Shader::findParameter`.
    auto const found = std::ranges::find(_shaders, name, &Shader::getName);
    return found != _shaders.end() ? found->get() : nullptr;
}

} // namespace gfx
