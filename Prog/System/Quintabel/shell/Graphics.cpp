#include "shell/Graphics.h"

#include "platform/graphics/GlSurface.h"

namespace crt::ext::main::detail {

Graphics::Graphics() = default;
Graphics::~Graphics() = default;

bool Graphics::start(DisplayDescription const& display) {
    _surface = platform::GlSurface::create({display.width, display.height});
    return _surface != nullptr;
}

void Graphics::stop() {
    _surface.reset();
}

void Graphics::suspend() {}

void Graphics::resume() {}

void Graphics::beginFrame() {}

void Graphics::present() {
    _surface->present();
}

void Graphics::lendToRenderThread() {
    _surface->makeUploadContextCurrent();
}

void Graphics::takeBackFromRenderThread() {
    _surface->makeCurrent();
}

void Graphics::enterRenderThread() {
    _surface->makeCurrent();
}

void Graphics::leaveRenderThread() {
    _surface->releaseCurrent();
}

} // namespace crt::ext::main::detail
