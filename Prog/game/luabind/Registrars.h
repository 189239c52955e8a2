/*
 * Declares the steps that fill a Lua state with the game's bindings. Each line declares an
 * ordinary function through the Registrar type, but a definition must spell out its parameter
 * list, because C++ does not allow defining a function through such an alias.
 */
#pragma once

// Enough for a pointer parameter, so this header needs no Lua header.
struct lua_State;

/// A step of the registration. It leaves the stack as it found it.
using Registrar = void(lua_State* state);

// One for each binding file, in alphabetical order. Only files that call other steps include this header,
// so a new line here rebuilds few bindings.

Registrar registerAnalyticsBindings;
Registrar registerApDrawingBindings;
Registrar registerApHitBindings;
Registrar registerApPhysicsBindings;
Registrar registerApPointBindings;
Registrar registerApSoundBindings;
Registrar registerApTouchBindings;
Registrar registerApTrailBindings;
Registrar registerApTrailTestBindings;
Registrar registerApplicationBindings;
Registrar registerAssetBindings;
Registrar registerAvatarBindings;
Registrar registerCacheBindings;
Registrar registerCameraBindings;
Registrar registerDbgBindings;
Registrar registerEngineCoreLuaBindings;
Registrar registerFont3Bindings;
Registrar registerFsBindings;
Registrar registerFsConstants;
Registrar registerGameInputBindings;
// Defined in SocialBindings.cpp, next to registerSocialBindings.
Registrar registerGameSocialBindings;
Registrar registerGmTimeBindings;
Registrar registerGmdBindings;
Registrar registerGprjBindings;
Registrar registerKernelBindings;
// Defined in StringBufferBindings.cpp; it adds the global asLengthString.
Registrar registerLengthStringBindings;
Registrar registerLoadingScreenBindings;
Registrar registerLuaTimerBindings;
Registrar registerMathBindings;
Registrar registerModelBindings;
Registrar registerMonetizationHelperBindings;
// Defined in SoundBindings.cpp, next to registerSoundEngineBindings.
Registrar registerMusicControllerBindings;
Registrar registerNetChatBindings;
Registrar registerNetHttpBindings;
Registrar registerNetManagerBindings;
// Registers google.protobuf.Message as well as net.proto.
Registrar registerNetProtoBindings;
Registrar registerNotifyBindings;
// Adds globals for logging besides the ovs namespace.
Registrar registerOvsBindings;
// Adds global functions and classes besides the ovss namespace.
Registrar registerOvssBindings;
Registrar registerParticleBindings;
// Also turns game input on, an effect outside the Lua state.
Registrar registerProcessInputBindings;
Registrar registerPropertyStorageBindings;
Registrar registerProtocolLuaBindings;
Registrar registerRectBindings;
Registrar registerSbfBindings;
Registrar registerSocialBindings;
Registrar registerSoundEngineBindings;
// Defined in StrBindings.cpp.
Registrar registerStrLuaBindings;
Registrar registerStringBufferBindings;
Registrar registerSwfBindings;
Registrar registerTargetBindings;
Registrar registerTerminateBindings;
Registrar registerTextureBindings;
Registrar registerTimerBindings;
Registrar registerUiBindings;
Registrar registerUiConstants;
Registrar registerUtilsBindings;
Registrar registerVectorFontBindings;
Registrar registerVfxBindings;
Registrar registerVfxParticleBindings;
Registrar registerViewportBindings;
