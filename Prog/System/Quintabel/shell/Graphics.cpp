/*
 * Passes the shell's calls on to the graphics system and moves the GL contexts between threads.
 * Lending puts the UI thread into the upload context, which leaves the drawing context for the
 * render thread to enter. That thread must leave it before the UI thread takes it back.
 */
#include "shell/Graphics.h"

#include "gfx/System.h"
#include "gfx/rhw/Device.h"

namespace crt::ext::main::detail {

using gfx::ios::oes20::Context;
using gfx::rhw::Device;

bool Graphics::start(DisplayDescription const& display) {
    return gfx::System::init(display);
}

void Graphics::stop() {
    gfx::System::term();
}

void Graphics::suspend() {
    gfx::ResourceUnloader::unloadAll();
}

void Graphics::resume() {
    gfx::ResourceUnloader::reloadAll();
}

void Graphics::beginFrame() {
    Device::instance()->begin();
}

void Graphics::present() {
    Device::instance()->present();
}

void Graphics::lendToRenderThread() {
    Device::instance()->enterContext(Context::Upload);
}

void Graphics::takeBackFromRenderThread() {
    Device::instance()->enterContext(Context::Drawing);
}

void Graphics::enterRenderThread() {
    Device::instance()->enterContext(Context::Drawing);
}

void Graphics::leaveRenderThread() {
    Device::instance()->leaveContext();
}

} // namespace crt::ext::main::detail
