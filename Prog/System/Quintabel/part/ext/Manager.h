#pragma once

#include "cstl/BidirectionalList.h"
#include "datamng/ExtPtr.h"
#include "mem/Owned.h"
#include "part/ParticleSystem.h"
#include "part/ext/Config.h"

#include <string_view>

namespace cam {
class Camera;
}

namespace part {
class ParticlesManager;
}

namespace part::ext {

struct Data;

/// The emitter library: turns the names of emitters into running systems, and updates and draws them all.
///
/// It loads the compiled file when it starts, or else the source files below the setting "vfxRootPath". It
/// needs the file system, the data manager and the graphics device. Systems that are left when it stops are
/// destroyed as by `destroyEmitter`, so those on a node of their owner's must have gone before. UI thread
/// only.
class Manager final : public crt::Component<Manager> {
public:
    static constexpr char const* componentName = "Manager";
    static constexpr char const* compiledFile = "/vfx/emitters.dvfx";
    static constexpr char const* defaultRoot = "/vfx";
    static constexpr char const* atlasName = "vfx_atlas_tizen";
    static constexpr uint32_t maxSystems = 1024;
    static constexpr uint32_t maxParticles = 16384;

    using SystemList = cstl::BidirectionalList<ParticleSystem*>;

    /// A running system on a node of its own. The emitter is loaded from source if it is not known yet. Null
    /// when that fails, or when there are too many systems.
    ParticleSystem* createEmitter(char const* name);

    /// A system without a node for each known emitter whose name starts so; fewer when there are too many.
    /// The caller gives them a node, and takes it away again before `destroyEmitter`.
    std::unique_ptr<SystemList> createEmittersByPrefix(std::string_view prefix);

    /// Destroys the system and the node that it has, and clears the pointer. Ignores null.
    void destroyEmitter(ParticleSystem*& system);

    /// Loads the emitter if it is not known yet, and tells whether it is known now.
    bool preloadEmitterParams(char const* name);

    /// There is no debug view on this platform.
    void setDebugEnabled(bool) {}

    void update(float dt);
    void render(cam::Camera const* camera);

    /// Both are null only when memory ran out at the start.
    Data const* getData() const;
    ParticlesManager* getParticlesManager() const { return _particlesManager.get(); }

private:
    friend Component;

    Manager();
    ~Manager();

    void _loadSource();
    ParticleSystem* _createSystem(AnimDirectionalParams const& params, gfx::SceneNode* node);

    crt::ComponentUse<Config> _config;
    /// Null on the compiled road.
    mem::Owned<Data> _sourceData;
    datamng::ExtPtr<Data> _data;
    /// Those that lie in the compiled file.
    uint32_t _storedEmitters = 0;
    mem::Owned<ParticlesManager> _particlesManager;
};

} // namespace part::ext
