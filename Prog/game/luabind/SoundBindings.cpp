/*
 * Registers music control in gm and the sound engine in sound2, as two separate steps. Scripts
 * construct a MusicController or take the shared one through get, while the SoundEngine functions
 * need no instance.
 */
#include "game/music/MusicController.h"
#include "lua/bind/Namespace.h"
#include "sound2/SoundEngine.h"

using namespace lua::bind;

void registerMusicControllerBindings(lua_State* state) {
    using gm::MusicController;
    // setMaxFrameToRead is bound in gm and again in the class, so both script names lead to the
    // same function.
    Namespace(state, "gm")
        .function<&MusicController::setMaxFrameToRead>("setMaxFrameToRead")
        .beginClass<MusicController>("MusicController")
        .constructor<>()
        .singleton("get")
        .method<&MusicController::fireEvent>("fireEvent")
        .method<&MusicController::setParameter>("setParameter")
        .method<&MusicController::setGlobalParameter>("setGlobalParameter")
        .method<&MusicController::getGlobalParameter, NilAllowed>("getGlobalParameter")
        .function<&MusicController::setMaxFrameToRead>("setMaxFrameToRead");
}

void registerSoundEngineBindings(lua_State* state) {
    using sound2::SoundEngine;
    Namespace(state, "sound2")
        .beginClass<SoundEngine>("SoundEngine")
        .function<&SoundEngine::initialized>("initialized")
        .function<&SoundEngine::update>("update");
}
