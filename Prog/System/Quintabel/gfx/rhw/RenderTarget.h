#pragma once

#include "gfx/ResourceUnloader.h"
#include "gfx/ios/oes20.h"

#include <memory>

namespace gfx::tex {
class Texture;
class RuntimeTexture;
} // namespace gfx::tex

namespace gfx::rhw {

/// A colour or depth surface to draw on. Its contents are lost in the background. UI thread.
class RenderTarget final : public IUnloadableResource {
public:
    enum Format : uint32_t { R8G8B8A8 = 0, D24S8 = 15, D16 = 16 };

    /// Only a wish: OpenGL ES 2 has one sample for each pixel of a target.
    enum SampleMode : uint32_t { OneSample, TwoSamples, FourSamples };

    enum Flags : uint32_t {
        /// A colour target that can be sampled afterwards.
        AsTexture = 0x01,
        /// Stays without GL objects after a stay in the background.
        NotRebuilt = 0x80
    };

    /// Null, with an error logged, when GL cannot make such a target. A colour texture starts out
    /// transparent.
    static std::unique_ptr<RenderTarget> create(uint32_t width, uint32_t height, uint32_t format,
                                                uint32_t sampleMode, uint32_t flags);
    ~RenderTarget();

    uint32_t getWidth() const { return _width; }
    uint32_t getHeight() const { return _height; }

    /// Lives as long as the target, and has the top row at v = 0. Null unless made `AsTexture`.
    tex::Texture* getTexture() const;

    int unload() override;
    int reload() override;

private:
    friend class Device;

    RenderTarget(uint32_t width, uint32_t height, uint32_t format, uint32_t flags);

    bool _isDepth() const { return _format != R8G8B8A8; }
    /// Never true of the screen's two targets.
    bool _hasStorage() const;
    bool _createStorage();
    /// Attaches it to the bound framebuffer.
    void _attach() const;

    uint32_t _width;
    uint32_t _height;
    uint32_t _format;
    uint32_t _flags;
    std::unique_ptr<tex::RuntimeTexture> _texture;
    ios::oes20::Name _renderBuffer = 0;
};

} // namespace gfx::rhw
