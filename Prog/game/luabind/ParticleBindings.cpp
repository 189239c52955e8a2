/*
 * Lets Lua create, run and destroy particle systems. Scripts get the part::ext manager through
 * instance and use it to create emitters and to destroy them, since ParticleSystem has no
 * constructor here. One lambda turns the parentNode field into a getter, the other passes
 * destroyEmitter the system alone.
 */
#include "gfx/SceneNode.h"
#include "lua/bind/Namespace.h"
#include "part/ext/Manager.h"

using namespace lua::bind;
using part::ParticleSystem;
using part::ext::Manager;

void registerParticleBindings(lua_State* state) {
    Namespace(state, "part")
        .beginClass<ParticleSystem>("ParticleSystem")
        .method<&ParticleSystem::isStopped>("isStopped")
        .method<&ParticleSystem::start>("start")
        .method<&ParticleSystem::startStopping>("startStopping")
        .method("getSceneNode", [](ParticleSystem& self) { return self.parentNode; });

    Namespace(state, "part.ext")
        .beginClass<Manager>("Manager")
        .function<&Manager::instance>("instance")
        .method<&Manager::setDebugEnabled>("setDebugEnabled")
        .method<&Manager::createEmitter>("createEmitter")
        .method("destroyEmitter", [](Manager& self, ParticleSystem* system) { self.destroyEmitter(system); })
        .method<&Manager::preloadEmitterParams>("preloadEmitterParams");
}
