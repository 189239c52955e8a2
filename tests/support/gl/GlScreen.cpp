/*
 * Starts the graphics system without a window for a test and reads its frames back as pictures.
 * Drawing happens between the constructor or nextFrame and capture, and GL errors are checked at
 * each capture and at the end.
 */
#include "tests/support/gl/GlScreen.h"

#include "gfx/BuiltinShaders.h"
#include "gfx/System.h"
#include "rend/FastHUDRenderer.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstdlib>

namespace support {

using gfx::rhw::Device;

GlScreen::GlScreen(int width, int height) {
    // These have to be set before the graphics system starts below.
    setenv("OSP_HEADLESS", "1", 1);
    setenv("OSP_UNPACED", "1", 1);
    if (!gfx::System::init(
            {.width = width, .height = height, .aspect = static_cast<float>(width) / height})) {
        // Nothing of the test could run. The platform has logged why.
        std::abort();
    }
    gfx::registerBuiltinShaders();
    device().clear(Device::ClearColor | Device::ClearDepth, gfx::opaqueBlack, 1, 0);
}

GlScreen::~GlScreen() {
    expectNoGlError();
    gfx::System::term();
}

void GlScreen::nextFrame(gfx::Argb background) const {
    device().present();
    device().begin();
    device().clear(Device::ClearColor | Device::ClearDepth, background, 1, 0);
}

Picture GlScreen::capture() const {
    // Triangles that the HUD renderer still holds back would be missing from the picture.
    if (auto* const hud = rend::FastHUDRenderer::instance()) {
        hud->flush();
    }
    gfx::ios::oes20::Lock const lock;
    device().resetRenderTargets();
    int const width = device().getParameters().width;
    int const height = device().getParameters().height;
    std::vector<uint32_t> bottomUp(static_cast<size_t>(width) * height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, bottomUp.data());
    expectNoGlError();

    std::vector<uint32_t> pixels;
    // GL delivers the bottom row first, so the rows are taken from the end: with 2x2 pixels, 2 and
    // 3 come before 0 and 1. Each pixel also changes from GL's RGBA byte order to the picture's.
    for (auto rowEnd = bottomUp.end(); rowEnd != bottomUp.begin(); rowEnd -= width) {
        std::transform(rowEnd - width, rowEnd, std::back_inserter(pixels), gfx::swapRedAndBlue);
    }
    return {width, height, std::move(pixels)};
}

void GlScreen::goToBackgroundAndBack() const {
    gfx::ResourceUnloader::unloadAll();
    gfx::ResourceUnloader::reloadAll();
}

void GlScreen::expectNoGlError() {
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

} // namespace support
