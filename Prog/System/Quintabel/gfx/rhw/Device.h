#pragma once

#include "crt/ext/DisplayDescription.h"
#include "cstl/Singleton.h"
#include "gfx/Color.h"
#include "gfx/rhw/RenderTarget.h"
#include "gfx/rhw/Viewport.h"

#include <atomic>

namespace platform {
class GlSurface;
}

namespace gfx::rhw {

/// The screen's GL surface, and which targets are being drawn on. `gfx::System` creates the one instance.
///
/// For the UI thread and the render thread. Each has the targets and the viewport of its own context, so the
/// UI thread may draw into a texture while the loading screen runs.
class Device : public cstl::Singleton<Device> {
public:
    enum ClearFlags : uint32_t { ClearColor = 1, ClearDepth = 2, ClearStencil = 4 };

    /// The surface's drawing context is current on the calling thread.
    Device(crt::ext::DisplayDescription const& display, std::unique_ptr<platform::GlSurface> surface);
    ~Device();

    crt::ext::DisplayDescription const& getParameters() const { return _display; }
    void getParameters(crt::ext::DisplayDescription& out) const { out = _display; }

    /// Around each frame. `begin` binds the back buffer with its depth buffer.
    void begin();
    void present();
    /// How many frames have been presented.
    uint32_t getFrameIndex() const { return _frameIndex; }

    RenderTarget* getBackBufferTarget() { return &_backBuffer; }
    RenderTarget* getDefaultDepthTarget() { return &_defaultDepth; }

    /// Binds the targets and sets the viewport to their size. `depth` may be null; the default one goes only
    /// with the back buffer. On failure it logs, and nothing is drawn until other targets are bound.
    bool setRenderTarget(RenderTarget* color, RenderTarget* depth);
    /// Ends drawing on the bound targets, and goes back to those of `begin`.
    void resetRenderTargets();

    /// Clears the viewport in those of the buffers that are bound.
    void clear(uint32_t flags, Argb color, float depth, uint32_t stencil);

    /// Nothing is drawn or cleared outside the viewport.
    void setViewport(Viewport const& viewport);
    Viewport const& getViewport() const { return _binding->viewport; }
    void getViewport(Viewport& out) const { out = getViewport(); }

    /// Makes the calling thread's context current again, after the platform may have replaced it.
    void makeCurrent();

    /// Moves the calling thread to one of the two contexts, which no other thread may have; or off both.
    void enterContext(ios::oes20::Context context);
    void leaveContext();

private:
    friend class RenderTarget;

    struct Binding {
        RenderTarget* color = nullptr;
        RenderTarget* depth = nullptr;
        Viewport viewport;
        /// Exists only while targets other than the screen's are bound.
        ios::oes20::Name framebuffer = 0;
    };

    bool _bindFramebuffer(RenderTarget& color, RenderTarget* depth);
    void _deleteFramebuffer();
    /// Unbinds a target that is about to lose its GL objects.
    void _forget(RenderTarget const& target);

    crt::ext::DisplayDescription _display;
    std::unique_ptr<platform::GlSurface> _surface;
    ios::oes20::PerContext<Binding> _binding;
    RenderTarget _backBuffer;
    RenderTarget _defaultDepth;
    std::atomic<uint32_t> _frameIndex = 0;
};

} // namespace gfx::rhw
