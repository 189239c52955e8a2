/*
 * Draws with the HUD renderer on a small screen and checks the captured pixels. Calls gather in a
 * batch that is drawn when it is full, when it is flushed or at the latest for the capture, so the
 * tests also look at the number of draw calls and at state that changes while a batch is pending.
 * Expected colours are compared with a small tolerance where blending rounds them.
 */
#include "tests/gfx/DrawingFixture.h"
#include "tests/support/memory/AllocationCounter.h"

namespace {

using Hud = DrawingFixture;
using gfx::ios::oes20::drawCallCount;
using rend::FastHUDRenderer;

TEST_F(Hud, CoversExactlyItsPixelsInTheOrderOfTheCalls) {
    drawQuad({8, 4, 16, 32}, white, makeFourColors());
    drawQuad({40, 40, 20, 10}, red);
    drawQuad({50, 40, 10, 20}, 0x800000FF);
    Picture const picture = screen.capture();

    EXPECT_THAT(corners(picture, {8, 4, 16, 32}), areTheFourColors());
    // The two plain quads cover 200 pixels each and share 100, which leaves 300.
    EXPECT_EQ(picture.count(rgb(black), wholeScreen), side * side - 16 * 32 - 300);
    EXPECT_THAT(picture.at(45, 45), is(red));
    // Blue with alpha 0x80 lies over red because it was drawn later: red keeps 127 of 255 and blue
    // adds 128.
    EXPECT_THAT(picture.at(55, 45), is(0x7F0080));
    EXPECT_THAT(picture.at(55, 55), is(0x000080));
}

TEST_F(Hud, NestsColorTransformsWithinOneBatch) {
    float const outerMultipliers[] = {0.5f, 1, 1, 1}, outerAddends[] = {0, 0, 0.25f, 0};
    float const innerMultipliers[] = {1, 2, 0, 0.5f}, innerAddends[] = {-0.5f, 0, 0.5f, 0};
    constexpr gfx::Argb color = 0xFFFF4040;
    uint32_t const callsBefore = drawCallCount();

    hud->pushColorTransform(outerMultipliers, outerAddends);
    hud->pushColorTransform(innerMultipliers, innerAddends);
    drawQuad({0, 0, 8, 8}, color);
    hud->popColorTransform();
    drawQuad({8, 0, 8, 8}, color);
    hud->popColorTransform();
    drawQuad({16, 0, 8, 8}, color);
    Picture const picture = screen.capture();

    // The inner transform works first and the outer on its result. Red goes 1 - 0.5 = 0.5, then *
    // 0.5 = 0.25, and the alpha of 0.5 over black leaves 0.125, or 32 of 255.
    EXPECT_THAT(picture.at(4, 4), isNear({32, 64, 96}, 2));
    EXPECT_THAT(picture.at(12, 4), isNear({128, 64, 128}, 2));
    EXPECT_EQ(picture.at(20, 4), rgb(color));
    EXPECT_EQ(drawCallCount() - callsBefore, 1u);
}

TEST_F(Hud, StaysBalancedWhenItsStackOverflows) {
    float const halving[] = {0.5f, 0.5f, 0.5f, 1}, neutral[] = {1, 1, 1, 1}, none[4] = {};
    // A pop from the empty stack must do nothing, or the pushes after it would be out of step.
    hud->popColorTransform();
    hud->pushColorTransform(halving, none);
    for (int i = 0; i < 100; ++i) {
        hud->pushColorTransform(neutral, none);
    }
    // Pushes beyond the stack's capacity still count, so these pops lead back to the halving
    // transform. If they did not count, the quad would come out white.
    for (int i = 0; i < 100; ++i) {
        hud->popColorTransform();
    }
    drawQuad(wholeScreen, white);
    EXPECT_THAT(screen.capture().at(4, 4), is(0x808080));
}

TEST_F(Hud, PutsTriangleListsThroughItsTransformsIntoTheViewport) {
    FastHUDRenderer::Vertex const square[] = {{0, 0, 0, 0}, {0, 1, 0, 1}, {1, 1, 1, 1},
                                              {0, 0, 0, 0}, {1, 1, 1, 1}, {1, 0, 1, 0}};
    screen.device().setViewport({.x = 0, .y = 16, .width = 64, .height = 32});
    hud->pushTransform({0.5f, 0, 0, 0, 0.5f, 0, 0, 0, 1});
    // The transform pushed last works first: x from 0 to 1 moves to 1 to 2 and is then halved to
    // 0.5 to 1, while y ends at 0.25 to 0.75.
    hud->pushTransform({1, 0, 0, 0, 1, 0, 1, 0.5f, 1});
    hud->drawTriangles(square, 6, white, makeFourColors(), -1);

    auto const [x0, y0, x1, y1] = hud->getTargetRect();
    EXPECT_THAT((std::array{x0, y0, x1, y1}), testing::ElementsAre(0.5f, 0.25f, 1, 0.75f));
    EXPECT_EQ(hud->getLastVertices()[2].x, 64);
    EXPECT_EQ(hud->getLastVertices()[2].y, 24);
    Picture const picture = screen.capture();
    // In the viewport the square starts at y = 0.25 * 32 = 8, and the viewport's own offset of 16
    // makes that 24 on the screen.
    EXPECT_THAT(corners(picture, {32, 24, 32, 16}), areTheFourColors());
    EXPECT_EQ(picture.count(rgb(black), wholeScreen), side * side - 32 * 16);
}

TEST_F(Hud, KeepsTheLastChunkAndSplitsNoTriangleOfALongList) {
    // One triangle for each pixel of the top row.
    std::vector<FastHUDRenderer::Vertex> vertices;
    // Each triangle is one pixel wide and 0.02 * 64 = 1.28 pixels high, so it covers the pixel
    // centre in the top row but none in the second.
    for (float x = 0; x < side; ++x) {
        vertices.insert(vertices.end(),
                        {{x / side, 0, 0, 0}, {(x + 1) / side, 0, 0, 0}, {(x + 0.5f) / side, 0.02f, 0, 0}});
    }
    hud->drawTriangles(vertices.data(), vertices.size(), red, nullptr, 0);

    // The last chunk starts at vertex 128, which is no multiple of 3, so a plain cut there would
    // fall inside a triangle and cost a red pixel.
    ASSERT_EQ(hud->getLastVertices().size(), 192u - 128);
    EXPECT_EQ(hud->getLastVertices()[0].x, hud->toScreen(vertices[128]).x);
    EXPECT_EQ(screen.capture().count(rgb(red), wholeScreen), side);
}

TEST_F(Hud, DrawsOnlyFullBatchesAndAllocatesNothing) {
    constexpr uint32_t quads = 10000;
    gfx::tex::Texture* const texture = textures().createFilledTexture(1, 1, green, "green");
    // Draws one frame with the texture beforehand, so that whatever is set up on first use is not
    // counted below.
    show(texture);
    screen.nextFrame();

    uint32_t const callsBefore = drawCallCount();
    support::AllocationCounter allocations;
    for (uint32_t i = 0; i < quads; ++i) {
        // The first 64 * 64 = 4096 quads cover the screen and the others go over it again.
        drawQuad({int(i % side), int(i / side % side), 1, 1}, white, texture);
    }
    hud->flush();

    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    // The added 1 is the last, partly filled batch, which the flush sends before the counters are
    // read.
    EXPECT_EQ(drawCallCount() - callsBefore, quads * 6 / FastHUDRenderer::batchVertices + 1);
    EXPECT_EQ(screen.capture().count(rgb(green), wholeScreen), side * side);
}

TEST_F(Hud, TestsItsDepthOnlyAgainstABoundDepthBuffer) {
    gfx::rhw::Device& device = screen.device();
    device.clear(device.ClearDepth, 0, 0.5f, 0);
    drawQuad({0, 0, 8, 8}, red, nullptr, 0.75f);
    drawQuad({8, 0, 8, 8}, red, nullptr, 0.25f);
    // Lies behind the quad at 0.25 yet still appears, so the HUD tests against the depth buffer
    // without writing to it.
    drawQuad({8, 0, 4, 8}, green, nullptr, 0.4f);
    // The pending quads have to be drawn while the depth buffer is still bound.
    hud->flush();
    device.setRenderTarget(device.getBackBufferTarget(), nullptr);
    drawQuad({16, 0, 8, 8}, red, nullptr, 7);
    Picture const picture = screen.capture();

    EXPECT_THAT(picture.at(4, 4), is(black));
    EXPECT_THAT(picture.at(10, 4), is(green));
    EXPECT_THAT(picture.at(14, 4), is(red));
    EXPECT_THAT(picture.at(20, 4), is(red));
}

TEST_F(Hud, DrawsUntexturedWhenAPendingTextureIsDestroyed) {
    gfx::tex::Texture* const texture = makeFourColors();
    drawQuad(wholeScreen, 0xFF808080, texture);
    // The quad still waits in the batch at this point, so the renderer must let go of the texture
    // and draw the plain colour.
    textures().destroyTexture(texture);
    EXPECT_THAT(corners(screen.capture()), testing::Each(is(0x808080)));
}

} // namespace
