/*
 * Compares the cost of submitting many small quads one by one through FastHUDRenderer with that of
 * drawing the same geometry from one prepared vertex array. Scene starts headless graphics and
 * lays the quads out in a grid. Both benchmarks hand a draw function to measure, which first
 * counts allocations and draw calls and then times the drawing up to the end of the GL work.
 */
#include "gfx/BuiltinShaders.h"
#include "gfx/ShaderManager.h"
#include "gfx/System.h"
#include "gfx/geo/ios/VertexBufferObject.h"
#include "gfx/tex/CommonTexture.h"
#include "rend/FastHUDRenderer.h"
#include "tests/support/memory/AllocationCounter.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <cstdlib>

// 10,000 quads of one texture through the HUD renderer, beside one draw call of the same vertices, made in
// advance. The argument is a quad's side in pixels: the smaller it is, the less the filling of pixels hides
// our own work.
namespace {

namespace oes20 = gfx::ios::oes20;
using rend::FastHUDRenderer;
using Quad = std::array<FastHUDRenderer::Vertex, 4>;

constexpr int quadCount = 10000;
// 125 columns of 9 pixels make 1125, and 10000 / 125 = 80 rows make 720, so the grid's steps fit
// the screen. Quads with a side of 16 overlap their neighbours by 7 pixels, and those of the last
// row, which start at 711, reach past the edge.
constexpr int quadsInARow = 125;
constexpr float gridStep = 9;
constexpr int screenWidth = 1280;
constexpr int screenHeight = 720;

struct Scene {
    explicit Scene(float side) {
        setenv("OSP_HEADLESS", "1", 1);
        if (!gfx::System::init({.width = screenWidth, .height = screenHeight})) {
            std::abort();
        }
        gfx::registerBuiltinShaders();
        texture = gfx::tex::CommonTexture::instance()->createFilledTexture(64, 64, 0x80FF8040, "quad");
        for (int i = 0; i < quadCount; ++i) {
            // Quad 130, for example, is in column 5 of row 1 and so starts at x = 45, y = 9.
            float const x = static_cast<float>(i % quadsInARow) * gridStep;
            float const y = static_cast<float>(i / quadsInARow) * gridStep;
            // The corners go round the quad, which the corner indices in hudQuadsStraightToGl rely
            // on.
            quads.push_back(
                {{{x, y, 0, 0}, {x + side, y, 1, 0}, {x + side, y + side, 1, 1}, {x, y + side, 0, 1}}});
        }
    }

    ~Scene() { gfx::System::term(); }

    gfx::tex::Texture* texture;
    std::vector<Quad> quads;
};

template <class Draw>
void measure(benchmark::State& state, Draw draw) {
    // The first frame compiles the shader, and the second is the one that is counted.
    draw();
    {
        uint32_t const callsBefore = oes20::drawCallCount();
        support::AllocationCounter allocations;
        draw();
        auto const allocationCount = static_cast<double>(allocations.count());
        state.counters["allocations"] = allocationCount;
        state.counters["drawCalls"] = oes20::drawCallCount() - callsBefore;
    }
    // Waits for the counted frames, so that their leftover work does not fall into the first timed
    // one.
    glFinish();
    for (auto _ : state) {
        draw();
        // GL may queue commands, so without this the time could end before the drawing does.
        glFinish();
    }
}

void hudQuads(benchmark::State& state) {
    // The scene is declared first, so the renderer is released before the graphics system is shut
    // down.
    Scene const scene(static_cast<float>(state.range(0)));
    crt::ComponentUse<FastHUDRenderer> const hud;
    measure(state, [&] {
        for (Quad const& quad : scene.quads) {
            hud->drawScreenTriangles(quad.data(), quad.size(), gfx::opaqueWhite, scene.texture, 0);
        }
        hud->flush();
    });
}

void hudQuadsStraightToGl(benchmark::State& state) {
    // The members stand in the order in which the layout below adds its attributes: 8 + 12 + 8 + 8
    // = 36 bytes without padding. A change to one needs the same change to the other.
    struct Vertex {
        float u, v, x, y, depth = 0;
        int16_t multipliers[4] = {1020, 1020, 1020, 1020};
        int16_t addends[4] = {};
    };
    Scene const scene(static_cast<float>(state.range(0)));
    std::vector<Vertex> vertices;
    for (Quad const& quad : scene.quads) {
        // Two triangles share the diagonal from corner 0 to corner 2, which makes 6 vertices per
        // quad and 60,000 in all.
        for (int corner : {0, 1, 2, 0, 2, 3}) {
            vertices.push_back({quad[corner].u, quad[corner].v, quad[corner].x, quad[corner].y});
        }
    }
    gfx::geo::VertexLayout layout;
    layout.addAttribute(gfx::geo::Texcoord, 0, gfx::geo::Float2);
    layout.addAttribute(gfx::geo::Position, 0, gfx::geo::Float3);
    layout.addAttribute(gfx::geo::Texcoord, 1, gfx::geo::Short4);
    layout.addAttribute(gfx::geo::Texcoord, 2, gfx::geo::Short4);
    gfx::geo::ios::VertexBufferObject const source(layout, vertices.data());
    oes20::setVertexObject(&source);

    auto const material = gfx::ShaderManager::createMaterial("FastHUDRendererMulOnly");
    material->setVector4(material->getValidIndex("ViewportSize"), {screenWidth, screenHeight, 0, 0});
    material->setTexture(material->getValidIndex("Texture"), scene.texture);
    material->renderState() = {.cull = gfx::CullOff, .depth = gfx::depthReadOnly, .blend = gfx::blendAlpha};
    material->apply();
    // Vertices, material and render state are set once above, so the timed part is the draw call
    // and the wait for it.
    measure(state, [&] { oes20::drawVertices(oes20::Topology::Triangles, vertices.size()); });
}

BENCHMARK(hudQuads)->Arg(1)->Arg(16)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(hudQuadsStraightToGl)->Arg(1)->Arg(16)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
