/*
 * Tests how particle systems become quads, vertices and pixels, and what the manager does when its
 * room runs out. A typical test adapts an emitter description, adds it at a node, calls step to
 * let time pass and then looks at the quads of the system or at the drawn picture. The vertex
 * expansion and the depth sort are also tested alone, without a stage.
 */
#include "part/DepthSort.h"
#include "tests/part/ParticleStage.h"
#include "tests/support/memory/AllocationCounter.h"

#include <deque>

namespace part::test {
namespace {

using support::isNear;
using testing::ElementsAre;
using testing::IsEmpty;

class Drawing : public ParticleStage {
protected:
    /// One particle of this colour, large enough to cover the middle of the screen.
    static EmitterDescription patch(gfx::Argb color) {
        EmitterDescription emitter = oneEachSecond();
        emitter.maxParticlesCount = 1;
        emitter.width = emitter.height = 8;
        emitter.color = color;
        return emitter;
    }

    gfx::SceneNode& nodeAt(math::Vector3 const& position) {
        place(nodes.emplace_back(), math::translationMatrix(position));
        return nodes.back();
    }

    support::Rgb middle() { return draw().at(side / 2, side / 2); }

    // A deque keeps its elements in place while it grows at the end, so node addresses given to
    // earlier systems stay good.
    std::deque<gfx::SceneNode> nodes;
};

TEST_F(Drawing, AQuadTakesItsShapeFromTheFrameOfItsAge) {
    AnimDirectionalParticleFrame const frames[] = {wholeTexture, {2, 1, 4, 2, 2, 0, 1, 3}};
    AnimDirectionalParams& params = makeParams(patch(gfx::opaqueWhite));
    params.frames = frames;
    params.frameCount = 2;
    params.tDivisions = 2;
    params.frameChangeRate = 2;
    params.scaleParticles = true;
    // Only the X axis has length 2, yet with scaleParticles both sides of the patch grow from 8 to
    // 16.
    place(node, {{{2, 0, 0}, math::vUnitY, math::vUnitZ, {1, 2, -10}}});
    auto& system = add(params);
    auto const shape = [&] {
        ParticleQuad const q = quadsOf(system).at(0);
        return std::vector{q.x,       q.y,       q.inverseW,     q.width,         q.height,
                           q.offsetX, q.offsetY, q.textureWidth, q.textureHeight, q.textureU,
                           q.textureV};
    };
    step(1);
    EXPECT_THAT(shape(), ElementsAre(1, 2, 0.1f, 16, 16, 0, 0, 1, 1, 0.5f, 0.5f));
    // The second frame, and then the last one for good.
    for (float const dt : {0.6f, 50.0f}) {
        step(dt);
        // The second frame shows 4 texels of 4 + 1 + 3 = 8 across, so the quad is 8 of 16 wide,
        // and its middle moves by (1 - 3) / 2 texels of 2 units each, which is -2. Down the
        // picture it shows 2 of 4 texels, and one texel of 4 units gives the offset 4.
        EXPECT_THAT(shape(), ElementsAre(1, 2, 0.1f, 8, 8, -2, 4, 0.5f, 0.5f, 0.5f, 0.5f));
    }
}

TEST_F(Drawing, LeavesOutWhatCannotBeSeen) {
    struct Case {
        char const* name;
        void (*change)(AnimDirectionalParams&);
        size_t quads;
    };
    // Both distance limits belong to the visible range: the node is 10 away, so 10 passes, while a
    // near limit of 10.1 or a far limit of 9.9 hides the quad.
    Case const cases[] = {
        {"at both limits", [](auto& p) { p.distNear = p.distFar = 10; }, 1},
        {"too near", [](auto& p) { p.distNear = 10.1f; }, 0},
        {"too far", [](auto& p) { p.distFar = 9.9f; }, 0},
        {"transparent", [](auto& p) { p.color = 0x00FFFFFF; }, 0},
        {"no area", [](auto& p) { p.width = 0; }, 0},
        {"no frames", [](auto& p) { p.frameCount = 0, p.frames = nullptr; }, 0},
        {"no texture", [](auto& p) { p.texture.reset(); }, 0},
    };
    for (Case const& test : cases) {
        AnimDirectionalParams& params = makeParams(patch(gfx::opaqueWhite));
        test.change(params);
        auto& system = add(params);
        step(1);
        EXPECT_EQ(quadsOf(system).size(), test.quads) << test.name;
    }
    auto& aside = add(patch(gfx::opaqueWhite), &nodeAt({40, 0, -10}));
    step(1);
    EXPECT_THAT(quadsOf(aside), IsEmpty());
}

TEST_F(Drawing, TurnsQuadsAlongTheirMotion) {
    EmitterDescription emitter = patch(gfx::opaqueWhite);
    emitter.orientOnSpeed = true;
    emitter.speed = 1;
    // A full turn is 1024 steps, so 128 is 45 degrees and 896 is 45 degrees the other way.
    // Mirroring the node's Y axis must mirror the rotation.
    for (auto const& [x, rotation] : {std::pair(1.0f, 128u), {-1.0f, 896u}}) {
        place(node, {{math::vUnitX, {x, -1, 0}, math::vUnitZ, {0, 0, -10}}});
        auto& system = add(emitter);
        step(1);
        EXPECT_NEAR(quadsOf(system).at(0).rotation, rotation, 1);
    }
}

TEST(Vertices, LieOnTheGridAndStopAtItsEdges) {
    auto const corners = [](ParticleQuad const& quad) {
        ios::ParticleVertex vertices[4];
        ios::expandQuads({&quad, 1}, math::m44Identity, vertices);
        std::vector<std::array<int, 5>> result;
        for (ios::ParticleVertex const& v : vertices) {
            result.push_back({v.x, v.y, v.depth, v.u, v.v});
        }
        return result;
    };
    using Corners = std::vector<std::array<int, 5>>;
    // Positions from -16 to 16 cover the 16-bit grid, and fractions are cut off: the corner at
    // -0.5 gives 15.5 / 32 * 65535 = 31743. The texture part is centred at V 0.25 and 0.5 high, so
    // it ends at V 0.5, which gives 32767.
    EXPECT_EQ(corners({0, 0, 0.5f, 1, 1, 1, 0, 0, 1, 0.5f, 0.5f, 0.25f, 0, 0}),
              (Corners{{31743, 31743, 32767, 0, 0},
                       {33791, 31743, 32767, 65535, 0},
                       {33791, 33791, 32767, 65535, 32767},
                       {31743, 33791, 32767, 0, 32767}}));
    // A quarter turn takes the offset along.
    EXPECT_EQ(corners({0, 0, 0, 1, 2, 1, 1, 0, 0, 0, 0, 0, 256, 0}).front(),
              (std::array{33791, 32767, 0, 0, 0}));
    // The corners at -50 and 50, the depth of 2 and the texture edges at -1 and 2 lie outside the
    // grid and are held at 0 or 65535 instead of wrapping around.
    EXPECT_EQ(corners({0, 0, 2, 1, 100, 100, 0, 0, 3, 3, 0.5f, 0.5f, 0, 0}),
              (Corners{{0, 0, 65535, 0, 0},
                       {65535, 0, 65535, 65535, 0},
                       {65535, 65535, 65535, 65535, 65535},
                       {0, 65535, 65535, 0, 65535}}));
}

TEST(DepthSort, AgreesWithAStableSort) {
    math::RandGen random;
    // Depths that differ in no digit, in some, and in all.
    for (uint32_t const mask : {0u, 0x00FF0003u, 0x7F0F0F0Fu}) {
        std::vector<ParticleSortKey> keys, scratch(1001);
        // The indices rise in order of arrival, so comparing them alone also shows whether equal
        // depths have kept their order.
        for (uint32_t i = 0; i < scratch.size(); ++i) {
            keys.push_back({i, random.getUInt32() & mask});
        }
        std::vector<ParticleSortKey> expected = keys;
        std::ranges::stable_sort(expected, std::greater(), &ParticleSortKey::depthBits);
        EXPECT_TRUE(std::ranges::equal(sortFarToNear(keys, scratch.data()), expected, {},
                                       &ParticleSortKey::quadIndex, &ParticleSortKey::quadIndex));
    }
}

TEST_F(Drawing, BlendsAllSystemsFromFarToNearInOneCallWithoutAllocating) {
    EmitterDescription glow = patch(0x800000FF);
    glow.isAdditive = true;
    // The systems are added nearest first, against the order of drawing. Half-transparent green
    // over red leaves 127 red and 128 green, and the glow then adds 128 blue without dimming
    // either.
    add(glow, &nodeAt({0, 0, -8}));
    add(patch(0x8000FF00), &nodeAt({0, 0, -9}));
    add(patch(0xFFFF0000));
    step(1);
    EXPECT_THAT(middle(), isNear({127, 128, 128}));

    screen.goToBackgroundAndBack();
    step(1);
    EXPECT_THAT(middle(), isNear({127, 128, 128}));
    EXPECT_THAT(screen.capture().at(2, 2), isNear({0, 0, 0}));

    uint32_t const callsBefore = gfx::ios::oes20::drawCallCount();
    support::AllocationCounter allocations;
    step(1);
    manager->render(camera, everyMaskBit);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    EXPECT_EQ(gfx::ios::oes20::drawCallCount() - callsBefore, 1u);
}

TEST_F(Drawing, AQuadThatIgnoresZShowsAtItsNodeInFrontOfEverything) {
    EmitterDescription emitter = patch(0xFFFF0000);
    emitter.isZIgnored = true;
    emitter.width = emitter.height = 2;
    auto& system = add(emitter, &nodeAt({5, 5, -10}));
    step(1);
    EXPECT_THAT(draw().at(48, 16), isNear({255, 0, 0}));
    EXPECT_NEAR(quadsOf(system).at(0).depth, 0, 1e-5);
}

TEST_F(Drawing, AFullRendererDropsTheNearestAndSaysSoInTheNextFrame) {
    // The last argument leaves room for one quad, while two patches are in view. The warning about
    // it comes a frame late, and just once although the frames go on overflowing.
    manager.emplace(16, 256, 1);
    add(patch(0xFF00FF00), &nodeAt({0, 0, -9}));
    add(patch(0xFFFF0000));
    step(1);
    EXPECT_THAT(middle(), isNear({255, 0, 0}));
    EXPECT_THAT(log.texts(ovs::MSG_WARNING), IsEmpty());
    for (int frame = 0; frame < 3; ++frame) {
        step(1);
        draw();
    }
    EXPECT_THAT(log.texts(ovs::MSG_WARNING),
                ElementsAre("Particle buffer overflow occurred at previous frame, particle count = 1"));
}

TEST_F(Drawing, TheManagerRefusesTooManySystemsAndUpdatesOnlyInABegunFrame) {
    manager.emplace(3, 256);
    AnimDirectionalParams const& params = makeParams(patch(gfx::opaqueWhite));
    for (int i = 0; i < 16; ++i) {
        ASSERT_TRUE(manager->createSystem(1, params, &node, nullptr, everyMaskBit));
    }
    EXPECT_FALSE(manager->createSystem(1, params, &node, nullptr, everyMaskBit));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Number of living particle systems exceeded available space"));
    ParticleSystem const* const last = manager->systems().back();
    // The last system moves into the gap, so destroying one system changes the managerIndex of
    // another, whose address stays the same.
    manager->destroySystem(manager->systems().front());
    EXPECT_EQ(last->managerIndex, 0);
    EXPECT_TRUE(manager->createSystem(1, params, nullptr, nullptr, everyMaskBit));

    camera.setPosition({0, 0, 5});
    step(0);
    screen.nextFrame();
    // beginFrame has not been called since nextFrame, so this update must not bring any particles
    // to life.
    manager->update(1, everyMaskBit);
    EXPECT_EQ(last->liveCount, 0u);
    step(1);
    manager->beginFrame();
    EXPECT_EQ(manager->collectQuads(camera, 0), 0u);
    EXPECT_EQ(manager->collectQuads(camera, everyMaskBit), 16u);
}

} // namespace
} // namespace part::test
