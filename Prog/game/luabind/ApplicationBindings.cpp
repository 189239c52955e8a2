/*
 * Gives scripts two parts of the namespace `gm`: the size of the viewport beside the resolution
 * that the screens are designed for, and the application object with its idle switch. Each part
 * has its own registrar.
 */
#include "game/gm/Application.h"
#include "gfx/rhw/Device.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using gm::Application;

namespace {

/// What the game's screens are designed for.
constexpr int mainResolutionWidth = 2048;
// Together with the width this makes a ratio of 4 to 3, as 2048 / 4 and 1536 / 3 are both 512.
constexpr int mainResolutionHeight = 1536;

gfx::rhw::Viewport currentViewport() {
    gfx::rhw::Device const* const device = gfx::rhw::Device::instance();
    // Scripts may ask before there is a device, and then get the size of a default viewport.
    return device ? device->getViewport() : gfx::rhw::Viewport();
}

} // namespace

void registerViewportBindings(lua_State* state) {
    // The viewport is bound as functions because it is read anew at each call, whereas the design
    // resolution is fixed.
    Namespace(state, "gm")
        .function("getViewportWidth", [] { return currentViewport().width; })
        .function("getViewportHeight", [] { return currentViewport().height; })
        .constant("MAIN_RESOLUTION_WIDTH", mainResolutionWidth)
        .constant("MAIN_RESOLUTION_HEIGHT", mainResolutionHeight);
}

void registerApplicationBindings(lua_State* state) {
    Namespace(state, "gm")
        .beginClass<Application>("Application")
        .base<gprj::APPLICATION_BASE>()
        .function<&gm::getApp>("instance")
        .method<&Application::SetIdle>("SetIdle")
        .method<&Application::ClearIdle>("ClearIdle")
        .method<&Application::IsIdle>("IsIdle");
}
