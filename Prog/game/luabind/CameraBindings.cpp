/*
 * Gives scripts the game camera in `cam`, with its position, the scene camera behind it and its
 * shaking effects. `SceneCamera` and `ShakingEffect` are registered without methods, so scripts
 * can only hold them and pass them on.
 */
#include "cstl/Saturate.h"
#include "game/cam/GameCamera.h"
#include "gfx/camera/SceneCamera.h"
#include "lua/bind/Namespace.h"
#include "luax/Table.h"

using namespace lua::bind;
using cam::GameCamera;

namespace {

// The settings come as one table with named fields, so scripts need not keep to an order. Lua
// numbers are read as floats, and a plain cast to `int` is undefined for one out of range, such as
// 1e10; the count therefore goes through `saturate`.
cam::ShakingEffect* startShaker(GameCamera& camera, luax::Table const& parameters) {
    return camera.startShaker({.time = parameters.get("time").toFloat(),
                               .amplitude = parameters.get("amplitude").toFloat(),
                               .count = cstl::saturate<int>(parameters.get("count").toFloat()),
                               .rotate = parameters.get("rotate").toFloat()});
}

} // namespace

void registerCameraBindings(lua_State* state) {
    Namespace(state, "gfx.camera").emptyClass<gfx::camera::SceneCamera>("SceneCamera");

    Namespace(state, "cam")
        .emptyClass<cam::ShakingEffect>("ShakingEffect")
        .beginClass<GameCamera>("GameCamera")
        .singleton("instance")
        .method<&GameCamera::set, NilAllowed>("set")
        .method<&GameCamera::getCamera>("getCamera")
        .method<&GameCamera::getPos>("getPos")
        .method<&GameCamera::setPos>("setPos")
        .method<&startShaker>("startShaker")
        .method<&GameCamera::stopShaker>("stopShaker")
        .method<&GameCamera::stopAllShake>("stopAllShake");
}
