/*
 * Gives scripts `CommonTexture` under `gfx.tex`: `instance` is a plain function, while the white
 * and black textures are fetched by methods.
 */
#include "gfx/tex/CommonTexture.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using gfx::tex::CommonTexture;

void registerTextureBindings(lua_State* state) {
    Namespace(state, "gfx.tex")
        .beginClass<CommonTexture>("CommonTexture")
        .function<&CommonTexture::instance>("instance")
        .method<&CommonTexture::getWhiteTexture>("getWhiteTexture")
        .method<&CommonTexture::getBlackTexture>("getBlackTexture");
}
