/*
 * Renders with the shaders through materials and compares the pixels with values worked out by
 * hand. Most tests create a material by the name of its shader, set parameters and textures, and
 * fill the screen with it. Those that need their own vertices go through a dynamic triangle strip.
 * Textures and vertices are chosen so that an error of one texel or one channel changes a number
 * that is checked.
 */
#include "cam/Camera.h"
#include "gfx/BuiltinShaders.h"
#include "gfx/DynamicObject/DynamicObject.h"
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "gfx/ShaderManager.h"
#include "tests/gfx/DrawingFixture.h"

#include <cstring>

using namespace gfx;

namespace {

class Shaders : public DrawingFixture {
protected:
    static void set(Material& material, char const* name, std::vector<float> const& values) {
        material.setFloats(material.getValidIndex(name), values.data(), values.size());
    }

    Picture fillScreen(Material const& material) {
        screen.nextFrame();
        polygons->drawScreenRect(&material, white, 0, 0, 1, 1);
        return screen.capture();
    }

    /// Draws a triangle strip of such vertices over a white screen.
    template <class Vertex>
    Picture drawStrip(Material const& material, geo::VertexLayout const& layout,
                      std::vector<Vertex> const& vertices) {
        // The buffer has room for exactly these vertices, which are copied in as raw bytes, so
        // Vertex must match the layout byte for byte. The white background lets a test count dark
        // pixels as covered area.
        DynamicObject strip(vertices.size() * sizeof(Vertex), DynamicObject::TriangleStrip);
        strip.setVertexLayout(layout);
        std::ranges::copy(vertices, static_cast<Vertex*>(strip.lockVertices()));
        strip.unlockVertices(vertices.size());
        screen.nextFrame(white);
        material.apply();
        strip.draw();
        return screen.capture();
    }

    ShaderManager& manager = *ShaderManager::instance();
    crt::ComponentUse<PolyRenderer> polygons;
};

TEST_F(Shaders, AllBuiltInOnesCompileAndLink) {
    support::LogCapture log;
    std::vector<ShaderSource> const sources = builtinShaders();
    EXPECT_EQ(sources.size(), 32u);
    for (ShaderSource const& source : sources) {
        EXPECT_TRUE(manager.getShader(source.name.c_str())->prepare()) << log.text();
    }
    EXPECT_THAT(log.texts(ovs::MSG_WARNING), testing::IsEmpty());
}

TEST_F(Shaders, AMissingOrBrokenOneIsLoggedAndDrawsNothing) {
    support::LogCapture log;
    EXPECT_EQ(manager.getShader("Nowhere"), nullptr);
    EXPECT_TRUE(log.contains("getShader(): shader is not preloaded: Nowhere"));

    // Registering succeeds although the source is broken, since it is compiled later, when it is
    // first used. Two frames are drawn and one error is logged, so the failure is remembered and
    // not tried again.
    ASSERT_TRUE(manager.registerShader("Broken", "void main( {", 12));
    auto const material = ShaderManager::createMaterial("Broken");
    fillScreen(*material);
    EXPECT_EQ(fillScreen(*material).count(rgb(black), wholeScreen), side * side);
    EXPECT_EQ(log.count("cannot compile shader Broken"), 1u);
}

TEST_F(Shaders, AMaterialHoldsTheParametersThatTheSourceDeclares) {
    support::LogCapture log;
    std::string_view const source = R"(
        uniform mediump vec4 Tints[2];
        uniform mediump mat4 Moves[2];
        uniform mediump float Guard; // uniform float NotOne;
        #ifdef VERTEX_STAGE
        attribute vec3 Position;
        void main() { gl_Position = toDevice(Moves[1] * Moves[0] * vec4(Position, 1.0)); }
        #else
        uniform sampler2D First;
        uniform sampler2D Second;
        void main() { gl_FragColor = texture2D(First, vec2(0.0)) * Tints[0] + texture2D(Second, vec2(0.0)) * Tints[1] + Guard; }
        #endif)";
    ASSERT_TRUE(manager.registerShader("Mix", source.data(), source.size()));
    auto const material = ShaderManager::createMaterial("Mix");

    uint32_t words[8];
    std::memcpy(words, material->getParameterBlock().data(), sizeof(words));
    // MeshTest.cpp puts these same eight words at the start of its hand-made parameter block, so a
    // change of the format concerns both.
    EXPECT_THAT(words, testing::ElementsAre(1, 0x103, 0xC40620, 0, 1, 0x103, 0xC40620, 0));
    EXPECT_TRUE(material->hasParameter("tINTS"));
    EXPECT_EQ(material->getValidIndex("NotOne"), -1);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "NotOne"));

    set(*material, "Tints", {0.5f, 0, 0, 1, 1, 1, 0.25f, 1, /* one too many */ 1});
    // Away and back again, and one too many.
    math::Matrix43 const moves[] = {
        math::translationMatrix({5, 0, 0}), math::translationMatrix({-5, 0, 0}), {}};
    // Two matrices fit, and the third must not run over into another parameter. The first two
    // cancel out, so the rectangle still covers the screen.
    material->setAffineMatrices(material->getValidIndex("Moves"), moves, std::size(moves));
    set(*material, "First", {1});
    set(*material, "NotOne", {1});
    material->setTexture(material->getValidIndex("Guard"), textures().getBlackTexture());
    material->setTexture(material->getValidIndex("Second"),
                         textures().createFilledTexture(1, 1, blue, "blue"));
    // First has no texture and reads as white, so it gives its tint's red of 0.5, or 0x80. Second
    // is blue times 0.25, or 0x40. Any other result would mean that a value of the wrong kind or
    // size got through, for instance into Guard, which has to stay 0.
    EXPECT_THAT(fillScreen(*material).at(5, 5), is(0x800040));
}

TEST_F(Shaders, BlursSpreadAnEdgeOverTheirRadius) {
    std::vector<Argb> edge(side, black);
    std::fill(edge.begin() + side / 2, edge.end(), white);
    tex::Texture* const texture = textures().createTextureFromData(side, 1, edge.data(), "edge");
    for (int radius : {1, 3, 6}) {
        auto const blur = ShaderManager::createMaterial(("Blur_" + std::to_string(radius)).c_str());
        blur->setTexture(blur->getValidIndex("Source"), texture);
        set(*blur, "Step", {1.0f / side, 0});
        Picture const picture = fillScreen(*blur);

        Picture::Area const row{0, 5, side, 1};
        // A pixel is mixed if the edge lies within the radius. For a radius of 3 that leaves 32 -
        // 3 = 29 pure pixels on each side and 6 mixed ones.
        EXPECT_EQ(picture.count(rgb(black), row, 0), side / 2 - radius);
        EXPECT_EQ(picture.count(rgb(white), row, 0), side / 2 - radius);
    }
}

TEST_F(Shaders, DownSamplingAveragesItsWholeBox) {
    for (auto const& [across, down] : {std::pair{1, 2}, {2, 8}, {4, 1}, {8, 8}}) {
        // Only the last texel of every other box is lit.
        int const width = side * across;
        int const height = side * down;
        std::vector<Argb> texels(width * height, black);
        // The lit texel is the corner of its box that touches the next box, so a sample that
        // strays by one shows up in a neighbour. Pixel (10, 10) belongs to a lit box and gets 255
        // / 16 = 16 with boxes of 2 by 8, while (11, 10) and (10, 11) stay dark.
        for (int y = down - 1; y < height; y += 2 * down) {
            for (int x = across - 1; x < width; x += 2 * across) {
                texels[y * width + x] = white;
            }
        }
        std::string const name = "DownSample_" + std::to_string(across) + 'x' + std::to_string(down);
        auto const material = ShaderManager::createMaterial(name.c_str());
        material->setTexture(0, textures().createTextureFromData(width, height, texels.data(), "dots"));
        set(*material, "TexelSize", {1.0f / width, 1.0f / height});
        Picture const picture = fillScreen(*material);

        EXPECT_NEAR(picture.at(10, 10).red, 255.0 / (across * down), 1) << name;
        EXPECT_EQ(picture.at(11, 10).red + picture.at(10, 11).red, 0) << name;
    }
}

TEST_F(Shaders, BloomAddsWhatIsAboveItsThreshold) {
    auto const bloom = ShaderManager::createMaterial("Bloom");
    bloom->setTexture(bloom->getValidIndex("Source"),
                      textures().createFilledTexture(1, 1, 0xFF202020, "scene"));
    bloom->setTexture(bloom->getValidIndex("Blurred"),
                      textures().createFilledTexture(1, 1, 0xFFFF40C0, "glow"));
    set(*bloom, "Threshold", {0.5f});
    set(*bloom, "Intensity", {0.5f});
    // What exceeds the threshold is halved and added: red is 0x20 + (0xFF - 0x80) / 2 = 0x60, and
    // blue 0x20 + (0xC0 - 0x80) / 2 = 0x40. Green is below the threshold and stays 0x20.
    EXPECT_THAT(fillScreen(*bloom).at(5, 5), is(0x602040));
}

TEST_F(Shaders, ShadowVolumesStretchWhatFacesAwayFromTheLight) {
    geo::VertexLayout layout;
    layout.addAttribute(geo::Position, 0, geo::Float3);
    layout.addAttribute(geo::Normal, 0, geo::Float3);
    // A strip without width, lit from the left.
    std::vector<std::array<float, 6>> const sliver = {
        {0, 0.25f, 0, -1, 0, 0}, {0, -0.25f, 0, -1, 0, 0}, {0, 0.25f, 0, 1, 0, 0}, {0, -0.25f, 0, 1, 0, 0}};
    cam::Camera camera;
    camera.lookAt({0, 0, 5}, math::vZero, math::vUnitY);
    camera.setOrthographic(2, 1);

    auto const shadow = [&](char const* name, std::vector<float> const& light) {
        auto const material = ShaderManager::createMaterial(name);
        set(*material, "Light", light);
        set(*material, "ExtrusionDistance", {10});
        // The strip is drawn directly and not through a queue, so the test has to hand the camera
        // to the shader.
        material->getShader()->setTransform(math::mIdentity, camera);
        return drawStrip(*material, layout, sliver).count(rgb(black), wholeScreen);
    };
    // The two vertices that face right are pushed 10 units along the light, far past the edge at x
    // = 1. With 32 pixels to the unit, that covers 32 pixels across and 0.5 * 32 = 16 down.
    EXPECT_EQ(shadow("StencilShadowDirectional", {1, 0, 0}), 32 * 16);
    // Rays from a point at x = -1 spread, so the height of 16 pixels at x = 0 has doubled at x =
    // 1. The area is that of a trapezoid.
    EXPECT_NEAR(shadow("StencilShadowPoint", {-1, 0, 0}), 32 * (16 + 32) / 2, 16);

    auto const quad = ShaderManager::createMaterial("StencilShadowFullScreenQuad");
    set(*quad, "ShadowColor", {0, 0.5f, 0, 1});
    EXPECT_THAT(corners(fillScreen(*quad)), testing::Each(is(0x008000)));
}

TEST_F(Shaders, ParticlesArriveOnASixteenBitGrid) {
    // Six shorts and a colour make 16 bytes. The position takes the first four shorts, which puts
    // the texture coordinates at 8 and the colour at 12, as the layout says.
    struct Vertex {
        uint16_t x, y, depth, unused, u, v;
        uint32_t rgba;
    };
    geo::VertexLayout layout;
    layout.addAttribute(geo::Position, 0, geo::UShort4N);
    layout.addAttribute(geo::Texcoord, 0, geo::UShort2N, 8);
    layout.addAttribute(geo::Color, 0, geo::UByte4N, 12);
    // The grid's origin is in the middle of the screen, and 1024 steps from it are 16 pixels.
    // Texture coordinates use the full range instead, so 65535 stands for 1.
    constexpr uint16_t centre = 32768, half = centre + 1024, most = 65535;
    // The lowest byte comes first in memory and is red, so this halves red and leaves the other
    // channels whole.
    constexpr uint32_t halfRed = 0xFFFFFF80;

    auto const material = ShaderManager::createMaterial("ScreenAlignedParticle");
    material->setTexture(material->getValidIndex("ParticleTexture"), makeFourColors());
    Picture const picture = drawStrip<Vertex>(*material, layout,
                                              {{centre, half, 100, 0, 0, 0, halfRed},
                                               {centre, centre, 100, 0, 0, most, halfRed},
                                               {half, half, 100, 0, most, 0, halfRed},
                                               {half, centre, 100, 0, most, most, halfRed}});
    EXPECT_THAT(corners(picture, {32, 16, 16, 16}),
                testing::ElementsAre(is(0x800000), is(green), is(blue), is(0x80FF00)));
    EXPECT_EQ(picture.count(rgb(white), wholeScreen), side * side - 16 * 16);
}

} // namespace
