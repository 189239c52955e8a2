#pragma once

#include "platform/graphics/Geometry.h"

#include <memory>

namespace platform {

/// What an OpenGL ES 2 program draws on: a screen-sized EGL surface (RGBA8, 24 bits of depth, 8 of stencil)
/// as framebuffer 0, with its context. It is offscreen with and without a window; `present` hands the picture
/// to the screen, below the frame's controls. It needs no running application, so tests can make one.
///
/// The drawing context is current on at most one thread. To move drawing to a render thread:
///
///     UI thread: makeUploadContextCurrent(), start the thread ... join it, makeCurrent()
///     render thread: makeCurrent(), draw and present() ..., releaseCurrent()
class GlSurface {
public:
    /// Leaves the drawing context current on the calling thread. Null, and logged, when EGL cannot give one.
    /// The first form takes the screen's size.
    static std::unique_ptr<GlSurface> create();
    static std::unique_ptr<GlSurface> create(Tizen::Graphics::Dimension size);
    /// No other thread may have one of the contexts current.
    ~GlSurface();

    Tizen::Graphics::Dimension size() const { return _size; }

    /// Binds the drawing context to the calling thread.
    bool makeCurrent();
    /// Binds a second context, which shares textures, buffers and programs (not framebuffers, nor any state)
    /// with the drawing context. glFlush makes an upload visible to the other one. It lasts until the thread
    /// calls `makeCurrent`, and begins anew the next time.
    bool makeUploadContextCurrent();
    /// Unbinds whichever context the calling thread has.
    void releaseCurrent();
    /// The name of the calling thread's last EGL error, such as "EGL_BAD_ACCESS".
    static char const* lastErrorName();

    /// Shows what was drawn, then waits for the next sixtieth of a second unless OSP_UNPACED is set. For the
    /// thread that has the drawing context. Changes no GL state, keeps the surface's contents and allocates
    /// nothing.
    void present();

private:
    struct State;

    explicit GlSurface(Tizen::Graphics::Dimension size);
    bool _createContexts();
    void _copyToScreen();
    void _pace();

    Tizen::Graphics::Dimension _size;
    std::unique_ptr<State> _state;
};

} // namespace platform
