/*
 * Gives scripts the namespace `ap.sound`, with the interface `ISound` and the class `Sound`, which
 * they make with `create` and not with a constructor.
 */
#include "game/ap/sound/Sound.h"
#include "game/luabind/ApFactory.h"
#include "lua/bind/Namespace.h"

using namespace ap::sound;
using namespace lua::bind;

namespace {

// The five names share one type, so the compiler would not notice if their order drifted from the
// one that `Sound` expects.
Sound* createSound(char const* activate, char const* deactivate, char const* loop, char const* thrown,
                   char const* hit) {
    return ap::lendNew<Sound>(activate, deactivate, loop, thrown, hit);
}

} // namespace

void registerApSoundBindings(lua_State* state) {
    Namespace space(state, "ap.sound");

    space.beginClass<ISound>("ISound")
        .base<ap::IComponent>()
        .method<&ISound::pointActivate>("pointActivate")
        .method<&ISound::pointDeactivate>("pointDeactivate")
        .method<&ISound::pointThrow>("pointThrow")
        .method<&ISound::pointHit>("pointHit");

    space.beginClass<Sound>("Sound").base<ISound>().function<&createSound, NilAllowed>("create");
}
