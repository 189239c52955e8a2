/*
 * Directs drawing to the screen or to other render targets, and remembers the choice for each GL
 * context. A thread first enters a context, which sets GL's basic state and binds the screen.
 * Changes of target then all pass through `setRenderTarget`, which replaces the framebuffer,
 * records the binding, tells the `StateManager` about it and resets the viewport. Clearing and the
 * viewport work from that recorded binding.
 */
#include "gfx/rhw/Device.h"

#include "gfx/LogChannel.h"
#include "gfx/StateManager.h"
#include "ovs/Log.h"
#include "platform/graphics/GlSurface.h"

#include <GLES2/gl2.h>

namespace gfx::rhw {

namespace oes20 = ios::oes20;

Device::Device(crt::ext::DisplayDescription const& display, std::unique_ptr<platform::GlSurface> surface)
    : _display(display),
      _surface(std::move(surface)),
      _backBuffer(display.width, display.height, RenderTarget::R8G8B8A8, 0),
      _defaultDepth(display.width, display.height, RenderTarget::D24S8, 0) {
    enterContext(oes20::Context::Drawing);
}

Device::~Device() {
    _deleteFramebuffer();
    oes20::setCurrentContext(oes20::Context::Drawing);
}

void Device::begin() {
    resetRenderTargets();
}

void Device::present() {
    {
        // Presenting may wait for the screen, which the other thread's uploads should not have to.
        oes20::Lock const lock;
        glFinish();
    }
    _surface->present();
    ++_frameIndex;
}

bool Device::setRenderTarget(RenderTarget* color, RenderTarget* depth) {
    oes20::Lock const lock;
    _deleteFramebuffer();
    bool const isScreen = color == &_backBuffer && (!depth || depth == &_defaultDepth);
    // The back buffer has no storage, so pairing it with a depth target other than the default one
    // fails in `_bindFramebuffer`.
    if (!isScreen && !(color && _bindFramebuffer(*color, depth))) {
        // Calls this method again with the screen's targets, which cannot fail, so it goes one
        // level deep. It also deletes the framebuffer that could not be completed.
        resetRenderTargets();
        // The empty scissor must come after the reset, which has just opened it to the whole
        // screen. The next `setViewport` opens it again.
        glScissor(0, 0, 0, 0);
        OVS_LOG_ERROR(logChannel) << "cannot draw on these render targets";
        return false;
    }
    _binding->color = color;
    _binding->depth = depth;
    StateManager::instance()->setTargetTraits(depth != nullptr, !isScreen);
    // Needs the new colour target in the binding, because `setViewport` uses it to choose the
    // direction of the rows.
    setViewport({.width = color->getWidth(), .height = color->getHeight()});
    return true;
}

void Device::resetRenderTargets() {
    setRenderTarget(&_backBuffer, &_defaultDepth);
}

void Device::clear(uint32_t flags, Argb color, float depth, uint32_t stencil) {
    oes20::Lock const lock;
    GLbitfield buffers = 0;
    if (flags & ClearColor) {
        Color const channels = Color::fromArgb(color);
        glClearColor(channels.r, channels.g, channels.b, channels.a);
        buffers |= GL_COLOR_BUFFER_BIT;
    }
    if ((flags & ClearDepth) && _binding->depth) {
        // GL clears only what it may write.
        glDepthMask(GL_TRUE);
        glClearDepthf(depth);
        buffers |= GL_DEPTH_BUFFER_BIT;
    }
    if ((flags & ClearStencil) && _binding->depth) {
        glClearStencil(static_cast<GLint>(stencil));
        buffers |= GL_STENCIL_BUFFER_BIT;
    }
    glClear(buffers);
    // Puts back the depth mask that clearing may have switched on.
    StateManager::instance()->applyDepthState();
}

void Device::setViewport(Viewport const& viewport) {
    _binding->viewport = viewport;
    // GL counts rows from the bottom of the screen, but other targets are drawn upside down.
    bool const isScreen = _binding->color == &_backBuffer;
    // On a screen 768 high, a viewport with y = 100 and height 200 starts at 768 - 100 - 200 = 468
    // from the bottom. On other targets it starts at 100.
    auto const y =
        static_cast<GLint>(isScreen ? _backBuffer.getHeight() - viewport.y - viewport.height : viewport.y);
    glViewport(viewport.x, y, viewport.width, viewport.height);
    // `glViewport` does not limit `glClear`, but the scissor does.
    glScissor(viewport.x, y, viewport.width, viewport.height);
    glDepthRangef(viewport.minDepth, viewport.maxDepth);
}

void Device::makeCurrent() {
    bool const isUpload = oes20::currentContext() == oes20::Context::Upload;
    if (!(isUpload ? _surface->makeUploadContextCurrent() : _surface->makeCurrent())) {
        OVS_LOG_ERROR(logChannel) << "eglMakeCurrent(): failed: " << platform::GlSurface::lastErrorName();
    }
}

void Device::enterContext(oes20::Context context) {
    oes20::Lock const lock;
    // Must come first: `makeCurrent` picks the surface's context by it, and the binding is looked
    // up by it.
    oes20::setCurrentContext(context);
    makeCurrent();

    // The context may never have been used, and GL's defaults are not ours.
    glEnable(GL_SCISSOR_TEST);
    glDisable(GL_DITHER);
    // Rows of texels are uploaded without padding; GL's default of 4 would expect each row to
    // start at a multiple of 4 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    StateManager::instance()->applyBlendState();
    resetRenderTargets();
}

void Device::leaveContext() {
    oes20::Lock const lock;
    _surface->releaseCurrent();
}

bool Device::_bindFramebuffer(RenderTarget& color, RenderTarget* depth) {
    if (color._isDepth() || !color._hasStorage() || (depth && !(depth->_isDepth() && depth->_hasStorage()))) {
        return false;
    }
    glGenFramebuffers(1, &_binding->framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _binding->framebuffer);
    color._attach();
    if (depth) {
        depth->_attach();
    }
    // An incomplete framebuffer stays in the binding until the caller's reset deletes it.
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

void Device::_deleteFramebuffer() {
    // This also binds the screen again.
    if (_binding->framebuffer != 0) {
        glDeleteFramebuffers(1, &_binding->framebuffer);
        _binding->framebuffer = 0;
    }
}

// Must run while the GL objects still exist, so that the framebuffer holding them goes first. It
// looks at the binding of the calling thread's context.
void Device::_forget(RenderTarget const& target) {
    if (_binding->color == &target || _binding->depth == &target) {
        resetRenderTargets();
    }
}

} // namespace gfx::rhw
