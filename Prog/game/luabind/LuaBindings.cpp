/*
 * Builds the Lua API by running a table of registrars one after another on the same state. A new
 * module needs its registrar declared and then added to the table, at a place that comes after
 * whatever it builds on.
 */
#include "game/luabind/LuaBindings.h"

#include "game/luabind/Registrars.h"

namespace {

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
};
// clang-format on

} // namespace

void registerLuaBindings(lua_State* state) {
    // The table order is the call order, so a step can use what an earlier one left in the state,
    // and moving an entry changes what is there when it runs. For example, registerGmTimeBindings
    // has finished before registerGameInputBindings starts. No result is checked here.
    for (Registrar* step : steps) {
        step(state);
    }
}
