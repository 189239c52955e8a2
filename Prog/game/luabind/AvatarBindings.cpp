/*
 * Gives scripts the namespace `avatar` with three renderers, each reached through its `instance`,
 * and the item class with its texture. A test class that scripts construct themselves is kept
 * apart in `avatar.test`.
 */
#include "game/avatar/AvatarTest.h"
#include "game/avatar/FacebookAvatarRenderer.h"
#include "game/avatar/GameAvatarRenderer.h"
#include "game/avatar/SimpleAvatarRenderer.h"
#include "lua/bind/Namespace.h"
#include "math/R3d.h"

using namespace lua::bind;
using namespace avatar;

namespace {

void pushFacebookAvatar(SimpleAvatarRenderer& self, char const* name, r3dRECT const& rect,
                        r3dRECT const& clip) {
    // Scripts work with `r3dRECT`, while the renderer takes another rectangle type, so the corners
    // are copied in the order x1, y1, x2, y2. The clip rectangle goes second; both have the same
    // shape, so a swap would compile.
    self.pushFacebookAvatar(name, {rect.x1, rect.y1, rect.x2, rect.y2}, {clip.x1, clip.y1, clip.x2, clip.y2});
}

} // namespace

void registerAvatarBindings(lua_State* state) {
    Namespace space(state, "avatar");
    space.beginClass<SimpleAvatarRenderer>("SimpleAvatarRenderer")
        .singleton("instance")
        .method<&pushFacebookAvatar, NilAllowed>("pushFacebookAvatar")
        .method<&SimpleAvatarRenderer::clear>("clear");

    space.beginClass<GameAvatarItem>("GameAvatarItem").method<&GameAvatarItem::getTexture>("getTexture");

    space.beginClass<GameAvatarRenderer>("GameAvatarRenderer")
        .singleton("instance")
        .method<&GameAvatarRenderer::create, NilAllowed>("create")
        .method<&GameAvatarRenderer::destroy>("destroy");

    space.beginClass<FacebookAvatarRenderer>("FacebookAvatarRenderer")
        .singleton("instance")
        .method<&FacebookAvatarRenderer::loadTexture>("loadTexture");

    // `NilAllowed` is an option of the binding and not an argument, so a script passes six values.
    // Among them are an `AssetRef` and a `SceneCamera`, whose classes other registrars supply.
    Namespace(state, "avatar.test")
        .beginClass<test::AvatarTest>("AvatarTest")
        .constructor<NilAllowed, asset::AssetRef const&, gfx::camera::SceneCamera const&, int, int,
                     char const*, gfx::Color const&>();
}
