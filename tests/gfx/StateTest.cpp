/*
 * Each test draws with one state word or object, then reads pixels back from the screen to see
 * what reached them. Most draw through cover, which puts a whole render state into the polygon
 * renderer's default material and fills the screen, after which centre samples one pixel. Depths
 * and colours pile up within a frame, so cases that must not affect each other begin with
 * nextFrame. The last two tests send lines and a dynamic vertex strip through their own matrices.
 */
#include "cam/Camera.h"
#include "gfx/DynamicObject/DynamicObject.h"
#include "gfx/LineRenderer/LineRenderer.h"
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "gfx/ShaderManager.h"
#include "tests/gfx/DrawingFixture.h"

#include <cstring>

using namespace gfx;

namespace {

class Drawing : public DrawingFixture {
protected:
    /// Covers the screen with one counter-clockwise triangle, or one that runs the other way.
    void cover(RenderState const& state, Argb color, float depth = 0.5f, bool isClockwise = false) {
        // The corners at 3 lie outside the -1 to 1 square so that one triangle contains it: the
        // long edge just touches (1, 1).
        PolyRenderer::Vertex vertices[] = {
            {-1, -1, depth, color, 0, 0}, {3, -1, depth, color, 0, 0}, {-1, 3, depth, color, 0, 0}};
        if (isClockwise) {
            std::swap(vertices[1], vertices[2]);
        }
        // The whole state is replaced, so fields a case leaves out fall back to their defaults
        // instead of keeping the previous case's values.
        polygons->getDefaultMaterial()->renderState() = state;
        polygons->draw(vertices, 3, PolyRenderer::Triangles, nullptr);
    }

    Rgb centre() const { return screen.capture().at(side / 2, side / 2); }

    crt::ComponentUse<PolyRenderer> polygons;
};

TEST_F(Drawing, BlendsAsTheWordSays) {
    constexpr Argb background = 0xFF804020;
    constexpr Argb source = 0x80204060;
    // Red in the first blended cases, with source 0x20, background 0x80 and alpha about one half:
    // by alpha 0x10 + 0x40 = 0x50, additive 0x10 + 0x80 = 0x90, premultiplied 0x20 + 0x40 = 0x60.
    // Differences below zero end at 0.
    std::pair<BlendState, Rgb> const cases[] = {
        {0xC40620, {0x20, 0x40, 0x60}}, // off
        {0xC40621, {0x50, 0x40, 0x40}}, // by alpha
        {0x440221, {0x90, 0x60, 0x50}}, // additive
        {0xC00611, {0x60, 0x60, 0x70}}, // premultiplied
        {0x000213, {0x00, 0x00, 0x40}}, // source minus destination
        {0x000219, {0x60, 0x00, 0x00}}, // destination minus source
        {0x000071, {0x10, 0x10, 0x0C}}, // source times destination
        {0xFFFFFFFF, {0, 0, 0}},        // nonsense
    };
    for (auto const& [word, expected] : cases) {
        screen.nextFrame(background);
        cover({.blend = word}, source);
        EXPECT_THAT(centre(), isNear(expected, 2)) << std::hex << word;
    }
}

TEST_F(Drawing, ComparesDepthsAsTheWordSays) {
    // Whether a nearer, an equally far and a farther surface shows.
    std::pair<DepthState, char const*> const cases[] = {
        {0x000, "yyy"}, {0x100, "yyy"}, {0x001, "---"}, {0x002, "y--"}, {0x003, "yy-"},
        {0x004, "--y"}, {0x005, "-yy"}, {0x006, "-y-"}, {0x007, "y-y"},
    };
    for (auto const& [word, expected] : cases) {
        std::string shown;
        for (float depth : {0.25f, 0.5f, 0.75f}) {
            screen.nextFrame();
            // Red lies at 0.5 and its depth is what green is compared with. Word 0x003 passes at
            // 0.25 and 0.5 but not at 0.75, hence "yy-".
            cover({}, red);
            cover({.depth = word}, green, depth);
            shown += centre() == rgb(green) ? 'y' : '-';
        }
        EXPECT_EQ(shown, expected) << std::hex << word;
    }
}

TEST_F(Drawing, WritesDepthOnlyWhenAskedButAlwaysClearsIt) {
    // Word 0x003 tests without writing, so red leaves no 0.25 behind and green passes at 0.5.
    // Green's 0x103 does write, which stops blue at 0.75.
    cover({.depth = 0x003}, red, 0.25f);
    cover({.depth = 0x103}, green, 0.5f);
    cover({.depth = 0x003}, blue, 0.75f);
    EXPECT_THAT(centre(), is(green));

    // The last draw left depth writing off, and GL's clear obeys that mask, so the device has to
    // enable it for the clear.
    screen.device().clear(rhw::Device::ClearDepth, 0, 1, 0);
    EXPECT_THAT(centre(), is(green));
    cover({.depth = 0x003}, blue, 0.75f);
    cover({.depth = 0x003}, yellow, 0.9f);
    EXPECT_THAT(centre(), is(yellow));
}

TEST_F(Drawing, CullsFacesAndDropsFaintPixels) {
    struct Case {
        RenderState state;
        bool isClockwise;
        bool shows;
    };
    // The drawn alpha is 0x80. With bit 0x100 set, the low byte is the reference: 0x7F lets the
    // pixel through and 0x81 drops it. Without that bit 0xFF drops nothing.
    Case const cases[] = {
        {{}, false, true},
        {{}, true, false},
        {{.cull = CullOff}, true, true},
        {{.cull = CullFront}, false, false},
        {{.alphaTest = 0x17F}, false, true},
        {{.alphaTest = 0x181}, false, false},
        {{.alphaTest = 0x0FF}, false, true},
    };
    for (Case const& test : cases) {
        screen.nextFrame();
        cover(test.state, 0x8000FF00, 0.5f, test.isClockwise);
        EXPECT_THAT(centre(), is(test.shows ? green : black)) << &test - cases;
    }
}

TEST_F(Drawing, ShowsDepthsFromZeroToOneOnly) {
    // GL's own clip range starts at -1, so -0.1 would show if depths were not mapped from a range
    // of 0 to 1.
    for (auto const& [depth, shows] : {std::pair{-0.1f, false}, {0, true}, {1, true}, {1.1f, false}}) {
        screen.nextFrame();
        cover({}, green, depth);
        EXPECT_THAT(centre(), is(shows ? green : black)) << depth;
    }
}

TEST_F(Drawing, DrawsLinesAsListsAndStripsBehindOrOnTop) {
    crt::ComponentUse<LineRenderer> lines;
    // Maps pixel (0, 0) to the top left corner and y downwards, and moves the lines from z 0 to
    // depth 0.75, between the two walls used below.
    math::Matrix44 const fromPixels{
        {{2.0f / side, 0, 0, 0}, {0, -2.0f / side, 0, 0}, {0, 0, 1, 0}, {-1, 1, 0.75f, 1}}};
    LineRenderer::Vertex const hook[] = {
        {10.5f, 10.5f, 0, red}, {50.5f, 10.5f, 0, red}, {50.5f, 40.5f, 0, red}, {30.5f, 40.5f, 0, red}};
    auto const redPixels = [&](LineRenderer::Kind kind, float wallDepth, bool onTop) {
        screen.nextFrame();
        cover({}, blue, wallDepth);
        lines->draw(hook, 4, kind, fromPixels, onTop);
        return screen.capture().count(rgb(red), wholeScreen);
    };

    EXPECT_EQ(redPixels(LineRenderer::Strip, 0.5f, false), 0);
    EXPECT_NEAR(redPixels(LineRenderer::Strip, 0.5f, true), 40 + 30 + 20, 2);
    // A list joins vertices in pairs, so the 30-pixel side between the second and third is
    // missing.
    EXPECT_NEAR(redPixels(LineRenderer::List, 0.9f, false), 40 + 20, 2);
    EXPECT_THAT(screen.capture().at(20, 10), is(red));
}

TEST_F(Drawing, ADynamicStripFollowsAPixelCameraAndSurvivesTheBackground) {
    struct Vertex {
        float x, y, z, u, v;
        Argb color;
    };
    geo::VertexLayout layout;
    layout.addAttribute(geo::Position, 0, geo::Float3);
    layout.addAttribute(geo::Texcoord, 0, geo::Float2);
    layout.addAttribute(geo::Color, 0, geo::PackedColor);
    // The vertices are copied as raw bytes, so the layout must match the struct: 12 + 8 + 4 = 24
    // bytes.
    ASSERT_EQ(layout.stride(), sizeof(Vertex));

    constexpr Argb tint = 0xFFFFFF80;
    Vertex const vertices[] = {
        {8, 4, 0, 0, 0, tint}, {8, 24, 0, 0, 1, tint}, {48, 4, 0, 1, 0, tint}, {48, 24, 0, 1, 1, tint}};
    DynamicObject strip(sizeof(vertices), DynamicObject::TriangleStrip);
    strip.setVertexLayout(layout);
    std::memcpy(strip.lockVertices(), vertices, sizeof(vertices));
    EXPECT_EQ(strip.lockVertices(), nullptr);
    // The count is cut to what the buffer holds, 96 / 24 = 4 vertices.
    strip.unlockVertices(1000);
    EXPECT_EQ(strip.getVertexCount(), 4u);

    cam::Camera camera;
    camera.setCustomProjection(
        {{{-2.0f / side, 0, 0, 0}, {0, -2.0f / side, 0, 0}, {0, 0, -1, 0}, {-1, 1, 0, 1}}});
    auto const draw = [&](char const* shaderName) {
        screen.nextFrame();
        auto const material = ShaderManager::createMaterial(shaderName);
        material->setTexture(0, makeFourColors());
        material->getShader()->setCamera(camera);
        material->getShader()->setTransform(math::mIdentity, camera);
        material->apply();
        strip.draw();
        return corners(screen.capture(), {8, 4, 40, 20});
    };

    EXPECT_THAT(draw("DynObjTex"), areTheFourColors());
    screen.goToBackgroundAndBack();
    EXPECT_THAT(draw("DynObjColor"), testing::Each(is(tint)));
    // The texture is multiplied by the tint, whose blue is 0x80: only the blue corner changes, to
    // 0x000080.
    EXPECT_THAT(draw("DynObjTexColor"), testing::ElementsAre(is(red), is(green), is(0x000080), is(yellow)));
}

} // namespace
