#pragma once

#include "gfx/Color.h"
#include "gfx/rhw/Device.h"
#include "tests/support/picture/Picture.h"

namespace support {

/// The renderer, with its built-in shaders, on a screen that nobody sees. It starts with a black frame begun.
/// The test fails if GL reports an error meanwhile. Declare it before whatever holds textures, materials or
/// renderers.
///
///     support::GlScreen screen;
///     crt::ComponentUse<rend::FastHUDRenderer> hud;
///     hud->drawScreenTriangles(corners, 4, 0xFFFF0000, nullptr, 0);
///     EXPECT_THAT(screen.capture().at(10, 20), support::isNear({255, 0, 0}));
class GlScreen {
public:
    explicit GlScreen(int width = 64, int height = 64);
    GlScreen(GlScreen const&) = delete;
    GlScreen& operator=(GlScreen const&) = delete;
    ~GlScreen();

    gfx::rhw::Device& device() const { return *gfx::rhw::Device::instance(); }

    /// Presents the frame and begins the next, with its colour and depth cleared.
    void nextFrame(gfx::Argb background = gfx::opaqueBlack) const;

    /// What has been drawn on the screen, the HUD renderer's pending batch included. Binds the screen's
    /// targets.
    Picture capture() const;

    /// Takes the GL resources through a stay in the background.
    void goToBackgroundAndBack() const;

    static void expectNoGlError();
};

} // namespace support
