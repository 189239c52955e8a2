#include "game/luabind/LuaBindings.h"

#include "game/luabind/Registrars.h"
#include "lua/bind/Scope.h"

namespace {

/// Only has the globals table made its own metatable, as every step does.
void registerEmptyLuaModule(lua_State* state) {
    lua::bind::NamespaceScope const globals(state, "");
}

// clang-format off
constexpr Registrar* steps[] = {
    registerAssetBindings,
    registerCameraBindings,
    registerApPointBindings,
    registerApTrailTestBindings,
    registerApPhysicsBindings,
    registerApTouchBindings,
    registerApHitBindings,
    registerApDrawingBindings,
    registerApTrailBindings,
    registerApSoundBindings,
    registerNetManagerBindings,
    registerNetProtoBindings,
    registerNetHttpBindings,
    registerNetChatBindings,
    registerGmTimeBindings,
    registerGameInputBindings,
    registerProcessInputBindings,
    registerTargetBindings,
    registerVfxBindings,
    registerEmptyLuaModule,
    registerVfxParticleBindings,
    registerViewportBindings,
    registerGameSocialBindings,
    registerUtilsBindings,
    registerDbgBindings,
    registerApplicationBindings,
    registerLoadingScreenBindings,
    registerMonetizationHelperBindings,
    registerPropertyStorageBindings,
    registerMusicControllerBindings,
    registerSoundEngineBindings,
    registerAnalyticsBindings,
    registerCacheBindings,
    registerNotifyBindings,
    registerAvatarBindings,
    registerTextureBindings,
    registerTerminateBindings,
    registerEngineCoreLuaBindings,
    registerSwfBindings,
    registerUiBindings,
    registerGmdBindings,
    registerModelBindings,
    registerGprjBindings,
    registerFont3Bindings,
    registerTimerBindings,
    registerProtocolLuaBindings,
    registerParticleBindings,
    registerSocialBindings,
    registerStrLuaBindings,
    registerVectorFontBindings,
    registerLuaNamespaceMetatables,
};
// clang-format on

} // namespace

void registerLuaBindings(lua_State* state) {
    for (Registrar* step : steps) {
        step(state);
    }
}
