/*
 * Draws into off-screen targets and shows their textures on the screen to check what arrived
 * there. Tests bind a target, paint over it, go back to the screen and compare the corners of a
 * picture. Others send the program to the background, bind targets that can't be used, or split
 * the work between an upload and a drawing context. The bound target is state of the device, so
 * the order of binding, painting and resetting decides where pixels land.
 */
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "gfx/tex/ios/Texture.h"
#include "tests/gfx/DrawingFixture.h"
#include "tests/support/WaitUntil.h"

#include <mutex>

using gfx::ios::oes20::Context;
using gfx::rhw::Device;
using gfx::rhw::RenderTarget;

namespace {

class Targets : public DrawingFixture {
protected:
    static std::unique_ptr<RenderTarget> makeColorTarget(uint32_t flags = RenderTarget::AsTexture) {
        return RenderTarget::create(32, 16, RenderTarget::R8G8B8A8, RenderTarget::FourSamples, flags);
    }

    /// Paints a texture over the bound target, with culling and the depth test on.
    void paint(gfx::tex::Texture* texture) {
        gfx::Material& material = *polygons->getDefaultMaterial();
        material.setTexture(material.getValidIndex("polyTexture"), texture);
        polygons->drawScreenRect(&material, white, 0, 0, 1, 1);
    }

    Device& device = screen.device();
    crt::ComponentUse<gfx::PolyRenderer> polygons;
};

TEST_F(Targets, WhatIsDrawnOnOneShowsUprightAsATexture) {
    auto const color = makeColorTarget();
    EXPECT_THAT(corners(show(color->getTexture())), testing::Each(is(black)));

    for (uint32_t format : {RenderTarget::D16, RenderTarget::D24S8}) {
        auto const depth = RenderTarget::create(32, 16, format, RenderTarget::FourSamples, 0);
        ASSERT_TRUE(device.setRenderTarget(color.get(), depth.get()));
        EXPECT_EQ(device.getViewport(), (gfx::rhw::Viewport{.width = 32, .height = 16}));
        device.clear(Device::ClearColor | Device::ClearDepth | Device::ClearStencil, white, 1, 0);
        paint(makeFourColors());
        // This white quad lies behind what was just painted, so it must fail the depth test. If
        // the depth target didn't work, the corners would turn white.
        drawQuad({0, 0, 32, 16}, white, nullptr, 0.5f);
        hud->flush();
        // Clearing is confined to the viewport. The target's 32 by 16 pixels are stretched over
        // the screen, so x from 12 to 20 and y from 0 to 4 become 24 to 40 and 0 to 16, where (32,
        // 4) is read.
        device.setViewport({.x = 12, .y = 0, .width = 8, .height = 4});
        device.clear(Device::ClearColor, white, 1, 0);
        device.resetRenderTargets();
        EXPECT_EQ(device.getViewport().width, uint32_t{side});

        Picture const picture = show(color->getTexture());
        EXPECT_THAT(corners(picture), areTheFourColors());
        EXPECT_THAT(picture.at(32, 4), is(white));
    }
}

TEST_F(Targets, AreRebuiltAfterTheBackgroundUnlessTheyAskNotToBe) {
    auto const rebuilt = makeColorTarget();
    auto const lost = makeColorTarget(RenderTarget::AsTexture | RenderTarget::NotRebuilt);
    // The lost target is bound while the program goes to the background, and the viewport has to
    // be the screen's again afterwards.
    device.setRenderTarget(lost.get(), nullptr);
    screen.goToBackgroundAndBack();
    EXPECT_EQ(device.getViewport().width, uint32_t{side});

    ASSERT_TRUE(device.setRenderTarget(rebuilt.get(), nullptr));
    paint(makeFourColors());
    EXPECT_FALSE(device.setRenderTarget(lost.get(), nullptr));
    // After the refused binding, drawing must go nowhere: the screen stays black, and the target
    // that was bound before keeps its four colours.
    device.clear(Device::ClearColor, red, 1, 0);
    paint(nullptr);

    EXPECT_THAT(corners(screen.capture()), testing::Each(is(black))) << "it was drawn on the screen instead";
    EXPECT_THAT(corners(show(rebuilt->getTexture())), areTheFourColors());
    EXPECT_THAT(corners(show(lost->getTexture())), testing::Each(is(white)));
}

TEST_F(Targets, ImpossibleOnesAreRefusedAndADeletedOneIsUnbound) {
    support::LogCapture log;
    EXPECT_FALSE(RenderTarget::create(0, 8, RenderTarget::R8G8B8A8, 0, 1));
    EXPECT_FALSE(RenderTarget::create(8, 1 << 20, RenderTarget::D16, 0, 0));
    EXPECT_FALSE(RenderTarget::create(8, 8, 17, 0, 0));
    EXPECT_EQ(log.count("cannot create a render target"), 3u);

    auto target = makeColorTarget(0);
    EXPECT_EQ(target->getTexture(), nullptr);
    EXPECT_FALSE(device.setRenderTarget(target.get(), device.getDefaultDepthTarget()));
    EXPECT_TRUE(device.setRenderTarget(target.get(), nullptr));
    // Deleting the bound target puts the screen back, so the next paint lands there.
    target.reset();
    paint(makeFourColors());
    EXPECT_THAT(corners(screen.capture()), areTheFourColors());
}

TEST_F(Targets, TheUiThreadUploadsAndPaintsWhileAnotherThreadDraws) {
    // Guards shown and seen. The render thread also holds it while it draws the shown texture, so
    // the other thread can't swap the texture in the middle of that.
    std::mutex movieLock;
    gfx::tex::Texture* shown = nullptr;
    std::vector<Rgb> seen;
    std::atomic<bool> stop = false;

    device.enterContext(Context::Upload);
    std::thread renderThread([&] {
        device.enterContext(Context::Drawing);
        while (!stop) {
            screen.nextFrame();
            {
                std::lock_guard const guard(movieLock);
                drawQuad(wholeScreen, white, shown);
            }
            std::vector<Rgb> const colors = corners(screen.capture());
            std::lock_guard const guard(movieLock);
            seen = colors;
        }
        device.leaveContext();
    });
    auto const showUntil = [&](gfx::tex::Texture* texture,
                               testing::Matcher<std::vector<Rgb>> const& expected) {
        return support::waitUntil([&] {
            std::lock_guard const guard(movieLock);
            shown = texture;
            return expected.Matches(seen);
        });
    };

    for (int round = 0; round < 5; ++round) {
        gfx::tex::Texture* const texture = textures().createFilledTexture(2, 2, red, "glyphs");
        // Counting four red corners, and not asking that each be red, matters in the first round:
        // seen is still empty then, and an empty list satisfies Each.
        EXPECT_TRUE(showUntil(texture, testing::Contains(is(red)).Times(4)));
        std::vector<gfx::Argb> texels = fourColors;
        gfx::tex::ios::Texture::updateRegion(texture, 0, 0, 2, 2, texels.data());
        EXPECT_TRUE(showUntil(texture, areTheFourColors()));
        // Once white is seen, a frame without the texture has been drawn, so it can be destroyed
        // further down.
        EXPECT_TRUE(showUntil(nullptr, testing::Each(is(white))));

        auto const avatar = makeColorTarget();
        device.setRenderTarget(avatar.get(), nullptr);
        paint(texture);
        device.resetRenderTargets();
        textures().destroyTexture(texture);
        EXPECT_TRUE(showUntil(avatar->getTexture(), areTheFourColors()));
        std::lock_guard const guard(movieLock);
        // The avatar is deleted at the end of the round, so the render thread must have let go of
        // its texture.
        shown = nullptr;
    }
    screen.expectNoGlError();
    stop = true;
    // Nothing between the thread's start and this join may return early, as an ASSERT would:
    // destroying a thread that isn't joined ends the process.
    renderThread.join();
    device.enterContext(Context::Drawing);
    EXPECT_THAT(corners(show(makeFourColors())), areTheFourColors());
}

TEST_F(Targets, BothContextsGoOnDrawingAfterTheBackground) {
    auto const avatar = makeColorTarget();
    gfx::tex::Texture* const texture = makeFourColors();
    for (int stay = 0; stay < 2; ++stay) {
        paint(texture);
        device.enterContext(Context::Upload);
        // Bindings belong to a context: the avatar stays bound in this one, while the paint after
        // the switch to the other reaches the screen.
        device.setRenderTarget(avatar.get(), nullptr);
        paint(texture);
        device.enterContext(Context::Drawing);
        screen.nextFrame();
        paint(texture);
        EXPECT_THAT(corners(screen.capture()), areTheFourColors());
        screen.goToBackgroundAndBack();
    }
}

} // namespace
