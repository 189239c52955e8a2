/*
 * Starts the emitter library from the compiled file or, failing that, from source, and makes
 * particle systems from its emitters. Both roads end in _data, so the other methods needn't know
 * which was taken. _particlesManager is made only when there is data, so a test of it alone covers
 * both. On the way down the systems go first, then the emitters that were loaded later.
 */
#include "part/ext/Manager.h"

#include "datamng/LoadFile.h"
#include "gfx/SceneNode.h"
#include "ovs/Path.h"
#include "ovs/Settings.h"
#include "part/ParticlesManager.h"
#include "part/ext/Data.h"
#include "part/ext/LogChannel.h"

#include <string>

namespace part::ext {
namespace {

std::string chooseSourceRoot() {
    constexpr char const* option = "vfxRootPath";
    char root[ovsMaxPath] = {};
    ovssCreateKeyString(nullptr, option, sizeof(root));
    // A setting that is missing or empty falls back to the default root.
    bool const isSet = ovssReadString(nullptr, option, root, sizeof(root)) && root[0] != '\0';
    return isSet ? root : Manager::defaultRoot;
}

} // namespace

Manager::Manager() : _data(datamng::loadFile<Data>(compiledFile)) {
    if (_data.isNull()) {
        _loadSource();
    } else {
        // Taken before anything is added. If the file holds 40 emitters and 2 more are loaded
        // later, the destructor drops just those 2; on the source road the count stays 0 and all
        // are dropped.
        _storedEmitters = _data->emitters.size();
    }
    if (!_data.isNull()) {
        _particlesManager = mem::makeOwned<ParticlesManager>(Config::getPool(), maxSystems, maxParticles);
    }
}

Manager::~Manager() {
    if (!_particlesManager) {
        return;
    }
    while (!_particlesManager->systems().empty()) {
        // A copy, because destroyEmitter clears the pointer it is given. The loop ends because
        // each destroyed system leaves the list.
        ParticleSystem* system = _particlesManager->systems().back();
        destroyEmitter(system);
    }
    _data->dropEmittersAfter(_storedEmitters);
}

ParticleSystem* Manager::createEmitter(char const* name) {
    AnimDirectionalParams const* const params = _particlesManager ? _data->getEmitterParams(name) : nullptr;
    gfx::SceneNode* const node = params ? mem::create<gfx::SceneNode>(Config::getPool()) : nullptr;
    if (!node) {
        return nullptr;
    }
    node->updateWorldMatrix();
    ParticleSystem* const system = _createSystem(*params, node);
    if (!system) {
        // No system has taken the node, so it must be destroyed here.
        mem::destroy(Config::getPool(), node);
    }
    return system;
}

std::unique_ptr<Manager::SystemList> Manager::createEmittersByPrefix(std::string_view prefix) {
    auto systems = std::make_unique<SystemList>();
    EmitterData const* emitter = _particlesManager ? _data->findNextByPrefix(prefix) : nullptr;
    for (; emitter; emitter = _data->findNextByPrefix(prefix, emitter)) {
        ParticleSystem* system = _createSystem(emitter->params, nullptr);
        // The list gives its end when it can't add an element. Nothing else would then hold the
        // new system, so it is destroyed; a null one is ignored there. The systems made so far are
        // still returned.
        if (!system || systems->push_back(system) == systems->end()) {
            destroyEmitter(system);
            OVS_LOG_WARNING(logChannel) << "failed to create particle system";
            break;
        }
    }
    return systems;
}

void Manager::destroyEmitter(ParticleSystem*& system) {
    if (!system) {
        return;
    }
    // The system loses its pointer before the node is destroyed, so it is never left with a dead
    // parent.
    if (gfx::SceneNode* const node = std::exchange(system->parentNode, nullptr)) {
        node->detach();
        mem::destroy(Config::getPool(), node);
    }
    _particlesManager->destroySystem(std::exchange(system, nullptr));
}

bool Manager::preloadEmitterParams(char const* name) {
    return _particlesManager && _data->getEmitterParams(name);
}

void Manager::update(float dt) {
    if (_particlesManager) {
        _particlesManager->beginFrame();
        _particlesManager->update(dt, everyMaskBit);
    }
}

void Manager::render(cam::Camera const* camera) {
    if (_particlesManager) {
        // The camera must not be null once the library has started.
        _particlesManager->render(*camera, everyMaskBit);
    }
}

Data const* Manager::getData() const {
    return _data.get();
}

void Manager::_loadSource() {
    OVS_LOG_WARNING(logChannel)
        << "failed to load emitters .dvfx data; vfx will try to load emitters source data";
    std::string const root = chooseSourceRoot();
    OVS_LOG_REPORT(logChannel) << "root path selected: " << root;

    _sourceData = mem::makeOwned<Data>(Config::getPool());
    if (_sourceData) {
        // _data only refers to the object, which _sourceData owns. Being declared earlier,
        // _sourceData is destroyed after _data.
        _data.setPointer(_sourceData.get());
        // The atlas is described beside the compiled file, whatever the root.
        std::string const atlasPath = std::string(defaultRoot) + '/' + atlasName + ".info";
        // The result is ignored: even without a readable list, emitters can still be loaded by
        // name.
        _sourceData->loadSource(root.c_str(), true, atlasName, atlasPath.c_str(), true);
    }
}

ParticleSystem* Manager::_createSystem(AnimDirectionalParams const& params, gfx::SceneNode* node) {
    return _particlesManager->createSystem(maxParticles, params, node, nullptr, everyMaskBit);
}

} // namespace part::ext
