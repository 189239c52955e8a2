/*
 * Binds the visual effect classes for Lua under `vfx`, together with the `gfx.Color` that a
 * billboard needs. Effects with a `create` are made through that function, while `SplineTable` and
 * `FlashOverlay` have constructors. Particles have a registrar of their own, which opens the same
 * namespace again.
 */
#include "asset/AssetRef.h"
#include "game/luabind/AnyVector.h"
#include "game/vfx/AnimColor.h"
#include "game/vfx/AnimColorConst.h"
#include "game/vfx/Billboard.h"
#include "game/vfx/FlashOverlay.h"
#include "game/vfx/LightMultiplier.h"
#include "game/vfx/Particle.h"
#include "lua/bind/Namespace.h"
#include "swf/FlashInstance.h"

using namespace lua::bind;
using namespace vfx;

namespace {

// Takes the position as an `AnyVector` and hands on its `xyz`; the other arguments pass through
// unchanged.
Billboard* createBillboard(char const* texture, AnyVector position, float width, float height,
                           bool isAdditive, gfx::Color const& colour, float depthOffset) {
    return Billboard::create(texture, position.xyz, width, height, isAdditive, colour, depthOffset);
}

/// A plain read would give the table itself, and scripts expect a `luax.Table`.
template <luax::Table SplineTable::*member>
luax::Table* tableOf(SplineTable& self) {
    // The address of the member itself, so it is valid only as long as the `SplineTable` is.
    return &(self.*member);
}

// Assigns to the existing member, so a pointer that `tableOf` gave out earlier stays valid and
// shows the new table.
template <luax::Table SplineTable::*member>
void setTable(SplineTable& self, luax::Table const& table) {
    self.*member = table;
}

// The constructor takes four floats, and each component can also be read and written as a field.
void registerColor(lua_State* state) {
    Namespace(state, "gfx")
        .beginClass<gfx::Color>("Color")
        .constructor<float, float, float, float>()
        .field<&gfx::Color::r>("r")
        .field<&gfx::Color::g>("g")
        .field<&gfx::Color::b>("b")
        .field<&gfx::Color::a>("a");
}

} // namespace

void registerVfxBindings(lua_State* state) {
    registerColor(state);

    Namespace vfx(state, "vfx");
    vfx.beginClass<SplineTable>("SplineTable")
        .constructor<luax::Table, luax::Table>()
        .property<&tableOf<&SplineTable::x>, &setTable<&SplineTable::x>, NilAllowed>("x")
        .property<&tableOf<&SplineTable::y>, &setTable<&SplineTable::y>, NilAllowed>("y");
    vfx.beginClass<AnimColor>("AnimColor")
        .function<&AnimColor::create>("create")
        .function<&AnimColor::createForSubMesh>("createForSubMesh");
    // Here `destroy` is a plain function that takes the effect as its argument, whereas
    // `AnimColorConst` and `Billboard` bind theirs as a method.
    vfx.beginClass<LightMultiplier>("LightMultiplier")
        .function<&LightMultiplier::create>("create")
        .function("destroy", [](LightMultiplier& effect) { effect.destroy(); });
    vfx.beginClass<AnimColorConst>("AnimColorConst")
        .function<&AnimColorConst::create>("create")
        .function<&AnimColorConst::createForSubMesh>("createForSubMesh")
        .method<&AnimColorConst::destroy>("destroy");
    vfx.beginClass<FlashOverlay>("FlashOverlay")
        .constructor<NilAllowed, swf::FlashInstance*, gfx::SceneNode*>();
    vfx.beginClass<Billboard>("Billboard")
        .function<&createBillboard>("create")
        .method<&Billboard::destroy>("destroy");
}

void registerVfxParticleBindings(lua_State* state) {
    Namespace(state, "vfx")
        .beginClass<Particle>("Particle")
        .function<&Particle::create>("create")
        .method<&Particle::destroy>("destroy")
        .method<&Particle::play, NilAllowed>("play")
        .method<&Particle::stop>("stop")
        .method<&Particle::isStopped>("isStopped")
        .method<&Particle::playAndForget, NilAllowed>("playAndForget")
        .method<&Particle::stopAndForget>("stopAndForget")
        .method<&Particle::getRoot>("getRoot");
}
