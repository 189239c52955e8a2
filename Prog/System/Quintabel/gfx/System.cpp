/*
 * Builds the graphics singletons in a fixed order and takes them down in reverse. The surface
 * comes first, as the only step whose failure is reported, so a failed start leaves nothing to
 * undo.
 */
#include "gfx/System.h"

#include "gfx/ShaderManager.h"
#include "gfx/StateManager.h"
#include "gfx/light/Lighting.h"
#include "gfx/rhw/Device.h"
#include "gfx/tex/CommonTexture.h"
#include "platform/graphics/GlSurface.h"

namespace gfx {

bool System::init(crt::ext::DisplayDescription const& display) {
    std::unique_ptr<platform::GlSurface> surface =
        platform::GlSurface::create({display.width, display.height});
    if (!surface) {
        return false;
    }
    StateManager::createInstance();
    rhw::Device::createInstance(display, std::move(surface));
    tex::CommonTexture::componentInit();
    ShaderManager::createInstance();
    light::Lighting::current() = {};
    // An earlier device may have ended in the background.
    ResourceUnloader::reloadAll();
    return true;
}

void System::term() {
    // The device doubles as the sign that `init` succeeded, which makes a second `term` harmless.
    if (!rhw::Device::instance()) {
        return;
    }
    ShaderManager::destroyInstance();
    tex::CommonTexture::componentTerm();
    rhw::Device::destroyInstance();
    StateManager::destroyInstance();
}

} // namespace gfx
