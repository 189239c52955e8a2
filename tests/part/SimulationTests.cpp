/*
 * Checks how timelines, births, motion, colours and the shared particle buffer behave when time
 * moves in chosen steps. The timeline test drives a TimeController directly; the others add
 * systems to the stage, call step and compare live counts or single particles. Births follow a
 * running sum of intensity times elapsed time, of which the whole part is emitted, so several
 * intensities lie a little above the number wanted. Particles are stored newest first, which makes
 * front() the youngest.
 */
#include "part/surfaces/MeshSurface.h"
#include "tests/part/ParticleStage.h"
#include "tests/support/vectors/VectorMatchers.h"

#include <limits>

namespace part::test {
namespace {

using support::IsNear;
using Simulation = ParticleStage;

math::Vector3 vectorOf(float const (&values)[3]) {
    return {values[0], values[1], values[2]};
}

TEST(Timeline, FollowsItsPlayTypeAtTheEdges) {
    struct Case {
        uint32_t type;
        float from, to;
        std::vector<float> steps;
        float time;
        bool isRunning;
    };
    using enum TimeController::PlayType;
    // A play that does not cycle may overshoot: 0.9 + 0.2 ends at 1.1 and stops, while landing
    // exactly on 1 still counts as running. Cycles keep the remainder: from 0.5, steps of 0.4 and
    // 1.3 reach 2.2, which wraps in a range of 0.5 to 0.7. With reversal, 1.2 is reflected to 0.8
    // and the next 0.3 leads down to 0.5. The unknown type 7 just runs on, and cycles over an
    // empty or inverted range stay at its start.
    Case const cases[] = {
        {Playing, 0, 1, {0.5f, 0.5f}, 1, true},
        {Playing, 0, 1, {0.9f, 0.2f}, 1.1f, false},
        {ReversePlaying, 0.5f, 1, {0.6f}, 0.4f, false},
        {CyclePlaying, 0.5f, 1, {0.4f, 1.3f}, 0.7f, true},
        {CycleReversePlaying, 0, 1, {0.9f, 0.3f}, 0.8f, true},
        {CycleWithReversePlaying, 0, 1, {0.9f, 0.3f, 0.3f}, 0.5f, true},
        {CycleWithReversePlaying, 0, 1, {2.25f, 0.25f}, 0.5f, true},
        {7, 0, 1, {2, 2}, 4, true},
        {CyclePlaying, 0.5f, 0.5f, {0.1f}, 0.5f, true},
        {CycleReversePlaying, 0.75f, 0.25f, {0.1f}, 0.75f, true},
        {CycleWithReversePlaying, 0.5f, 0.5f, {0.1f}, 0.5f, true},
    };
    for (Case const& test : cases) {
        // The loop variable is a reference into the array, so this difference is the index of the
        // failing case.
        SCOPED_TRACE(&test - cases);
        TimeController timeline;
        timeline.setRange(test.from, test.to);
        timeline.setPlayType(test.type);
        timeline.restart();
        for (float const step : test.steps) {
            timeline.update(step);
        }
        EXPECT_NEAR(timeline.getTime(), test.time, 1e-5);
        EXPECT_EQ(timeline.isRunning(), test.isRunning);
    }
}

TEST_F(Simulation, FirstParticlesMatchThoseWorkedOutApart) {
    EmitterDescription emitter("", "");
    emitter.intensity = 13;
    emitter.spreadFrom = 1.2f;
    emitter.spread = 0.4f;
    emitter.twistSpeed = 30;
    emitter.twistSpeedDisp = 20;
    emitter.isTwistDirRand = true;
    emitter.speed = 4;
    emitter.speedDisp = 2;
    emitter.launchSpeed = EmitterDescription::constant(0.5f);
    emitter.timeLife = 2;
    emitter.timeLifeDisp = 1;
    emitter.scaleMin = 0.5f;
    emitter.scaleMax = 1.5f;
    emitter.gravity = 9;
    emitter.accel = EmitterDescription::constant(-1);
    emitter.color = 0x80FF8040;
    emitter.alpha = {{0, 1}, {1, 0}};
    emitter.scale = {{0, 1}, {1, 2}};
    place(node, math::translationMatrix({1, 2, 3}));
    auto& system = add(emitter);
    step(0.25f);
    // The first step gives 13 * 0.25 = 3.25, hence three births. Stopping here keeps the next step
    // from adding more, so that it only ages and moves those three.
    system.startStopping();
    step(0.5f);

    // Computed in double precision, from the generator's published seeds.
    ParticleState const expected[] = {
        {{0.48455f, 0.42395f, 2.87937f},
         58.6257f,
         {-1.03090f, -3.15209f, -0.24126f},
         -43.8361f,
         2.21070f,
         1.71070f,
         1.22617f,
         0x63193263,
         0.83399f},
        {{-0.00473f, 0.36408f, 2.55841f},
         -129.9989f,
         {-1.66533f, -3.48218f, -0.73193f},
         46.0961f,
         2.07882f,
         1.49549f,
         1.28061f,
         0x5C172E5C,
         1.39149f},
        {{-0.26845f, 0.39253f, 2.66448f},
         151.1695f,
         {-1.79415f, -3.59118f, -0.47458f},
         -38.7023f,
         2.20930f,
         1.54263f,
         1.30176f,
         0x59162D59,
         0.77048f},
    };
    // Births are spread over the first step, so the ages are now 0.5, 0.5833 and 0.6667, which is
    // lifetime less remaining. Curves are read at age over lifetime: 0.5 / 2.2107 = 0.226 gives
    // the first particle a scale of 1.226 and an alpha of 0x80 * 0.774 = 0x63. The stored colour
    // has red in its low byte and its channels multiplied by alpha, so 0xFF, 0x80 and 0x40 become
    // 0x63, 0x32 and 0x19.
    ASSERT_EQ(system.liveCount, std::size(expected));
    ParticleState const* actual = system.particles().data();
    for (ParticleState const& wanted : expected) {
        EXPECT_THAT(vectorOf(actual->position), IsNear(vectorOf(wanted.position)));
        EXPECT_THAT(vectorOf(actual->velocity), IsNear(vectorOf(wanted.velocity)));
        for (auto field :
             {&ParticleState::angle, &ParticleState::twist, &ParticleState::lifetime,
              &ParticleState::remaining, &ParticleState::curveScale, &ParticleState::sizeFactor}) {
            EXPECT_NEAR(actual->*field, wanted.*field, 2e-4);
        }
        EXPECT_EQ(actual->colour, wanted.colour);
        ++actual;
    }
}

// At 10.1 a second the sum grows by 2.525 in each update, which gives 2, 5 and 7 particles where
// nothing limits them. An intensity of 2^34 asks for 2^32 births in a quarter of a second, one
// more than a uint32_t can hold, and must end at the 256 of the manager, as infinity does.
TEST_F(Simulation, EmitsWhatItsTimelineAndLimitsAllow) {
    struct Case {
        char const* name;
        void (*change)(AnimDirectionalParams&);
        std::vector<uint32_t> counts;
    };
    // Each update takes a quarter of a second.
    Case const cases[] = {
        {"fractions are carried", [](auto& p) { p.intensity = 2.1f; }, {0, 1, 1, 2}},
        {"its own limit", [](auto& p) { p.maxParticlesCount = 5; }, {2, 5, 5}},
        {"no curves", [](auto& p) { p.spl_gl_intensity = p.spl_gl_speed = nullptr; }, {2, 5, 7}},
        {"no lifetime", [](auto& p) { p.timeLife = 0; }, {0, 0}},
        {"more than a count holds", [](auto& p) { p.intensity = 0x1p34f; }, {256, 256}},
        {"infinity", [](auto& p) { p.intensity = std::numeric_limits<float>::infinity(); }, {256, 256}},
        {"a short timeline",
         [](auto& p) {
             p.playType = TimeController::Playing;
             // Only 0.4 seconds emit, so the sum ends at 4.04: the second update counts just the
             // 0.15 seconds left of the timeline.
             p.splinePeriod = 0.4f;
         },
         {2, 4, 4}},
        {"a fixed step",
         [](auto& p) {
             p.playType = TimeController::Playing;
             p.useFixedTime = true;
             // One update carries the timeline past its end, yet that update still emits the 2
             // particles of its own quarter of a second.
             p.fixedTime = 2;
         },
         {2, 2}},
        {"an empty timeline",
         [](auto& p) {
             p.playType = TimeController::Playing;
             p.playFrom = p.playTo = 0.5f;
         },
         {2, 2}},
        {"a reversed timeline",
         [](auto& p) {
             p.playType = TimeController::ReversePlaying;
             p.playFrom = 0.5f;
             p.playTo = 0.25f;
         },
         {2, 2}},
    };
    for (Case const& test : cases) {
        AnimDirectionalParams& params = makeParams(oneEachSecond());
        params.intensity = 10.1f;
        // The change has to come before add, so that the system starts with the altered params.
        test.change(params);
        auto& system = add(params);
        for (uint32_t const count : test.counts) {
            step(0.25f);
            EXPECT_EQ(system.liveCount, count) << test.name;
        }
        // All systems share the 256 places, so one left behind would take room from the next case.
        // The reference is dead after this.
        manager->destroySystem(&system);
    }
}

TEST_F(Simulation, ABurstHasTheSameSizeHoweverLongTheFramesAre) {
    EmitterDescription burst = oneEachSecond();
    // 1000 a second for 0.1 seconds makes 100. The frame in which the timeline ends may count only
    // up to that end; counting it whole would give 300 for a frame of 0.3 seconds.
    burst.intensity = 1000;
    burst.playType = TimeController::Playing;
    burst.splinePeriod = 0.1f;
    for (float const dt : {1 / 120.0f, 1 / 60.0f, 0.03f, 1 / 20.0f, 0.3f}) {
        auto& system = add(burst);
        for (float time = 0; time < 0.5f; time += dt) {
            step(dt);
        }
        EXPECT_NEAR(system.liveCount, 100, 1) << dt;
        manager->destroySystem(&system);
    }
}

TEST_F(Simulation, ABurstOfOneParticleShowsItInEveryPlay) {
    EmitterDescription burst = oneEachSecond();
    burst.playType = TimeController::Playing;
    burst.splinePeriod = 0.1f;
    // The product of intensity and period is exactly one particle, so a rounding loss in the
    // summed frame times could swallow it. The many frame rates place the last frame at different
    // distances from the end.
    burst.intensity = 1 / burst.splinePeriod;
    AnimDirectionalParams const& params = makeParams(burst);
    for (float framesPerSecond = 20; framesPerSecond < 60; ++framesPerSecond) {
        auto& system = add(params);
        for (uint32_t play = 1; play <= 3; ++play) {
            system.start();
            for (float time = 0; time < 0.2f; time += 1 / framesPerSecond) {
                step(1 / framesPerSecond);
            }
            // Particles live for 100 seconds, so those of earlier plays are still there and the
            // count equals the number of plays.
            EXPECT_EQ(system.liveCount, play) << "at " << framesPerSecond << " frames a second";
        }
        manager->destroySystem(&system);
    }
}

TEST_F(Simulation, FollowsANodeThatNobodyUpdates) {
    EmitterDescription emitter = oneEachSecond();
    emitter.scaleParticles = true;
    emitter.speed = 1;
    auto& system = add(emitter);
    // The world matrix is not updated here on purpose. The speed of 1 becomes 3 only if the system
    // itself brings the node up to date.
    node.scale(3);
    step(1);
    ParticleState const& particle = system.particles().front();
    EXPECT_NEAR(math::length(vectorOf(particle.velocity)), 3, 1e-3);
}

TEST_F(Simulation, StopsWithItsLastParticleAndStartsAgain) {
    EmitterDescription emitter = oneEachSecond();
    emitter.timeLife = 1;
    auto& system = add(emitter);
    step(1);
    system.startStopping();
    // The particle has its full second left when stopping begins. After two steps 0.2 seconds
    // remain, a step of zero must not end it, and the last 0.3 do.
    for (float const dt : {0.4f, 0.4f, 0.0f, 0.3f}) {
        EXPECT_FALSE(system.isStopped());
        step(dt);
    }
    EXPECT_TRUE(system.isStopped());
    // Without particles the bounds shrink to the place of the node instead of keeping old extents.
    EXPECT_EQ(system.bounds().max, node.getWorldMatrix().translation());

    system.start();
    step(1);
    EXPECT_EQ(system.liveCount, 1u);
}

TEST_F(Simulation, SpreadsBirthsAlongTheWayAndLetsParticlesFollow) {
    EmitterDescription emitter = oneEachSecond();
    emitter.intensity = 2.01f;
    emitter.moveParticles = true;
    emitter.speedInheritCoeff = 0.5f;
    auto& system = add(emitter);
    step(1);
    place(node, math::translationMatrix({8, 0, -10}));
    step(1);

    // The second of the new ones was born half-way, and has drifted for half a second.
    std::vector<float> places;
    for (ParticleState const& particle : system.particles()) {
        places.push_back(particle.position[0]);
    }
    // The node covers 8 units in a second, and half of that speed is passed on. The newest
    // particle is at 8; the other new one started at 4 and drifted 4 * 0.5 to 6. The two older
    // ones were carried along by half the way, to 4.
    EXPECT_THAT(places, testing::ElementsAre(8, 6, 4, 4));
    // The bounds must reach half a unit beyond the outermost centres at 4 and 8, since they
    // enclose the quads and not just the points.
    EXPECT_LE(system.bounds().min.x, 3.5f);
    EXPECT_GE(system.bounds().max.x, 8.5f);
}

TEST_F(Simulation, ClampsEachChannelOnItsOwn) {
    EmitterDescription emitter = oneEachSecond();
    emitter.red = EmitterDescription::constant(3);
    emitter.green = EmitterDescription::constant(0);
    emitter.blue = EmitterDescription::constant(-2);
    auto& system = add(emitter);
    step(1);
    // Red is in the low byte. The 3 is cut to full red and the -2 to zero; without a clamp for
    // each channel they would spill into their neighbours.
    EXPECT_EQ(system.particles().front().colour, 0xFF0000FF);
}

TEST_F(Simulation, AFullBufferDropsTheOldestOfTheLaterSystems) {
    EmitterDescription emitter = oneEachSecond();
    emitter.intensity = 100.1f;
    auto& first = add(emitter);
    auto& second = add(emitter);
    step(1);
    step(1);
    // The first system is served first and grows to 200, which leaves 256 - 200 = 56 places for
    // the second.
    EXPECT_EQ(first.liveCount, 200u);
    ASSERT_EQ(second.liveCount, 56u);
    // A youngest particle with 99 seconds left dates from the first step, so no birth of the
    // second step found room.
    EXPECT_FLOAT_EQ(second.particles().front().remaining, 99);
}

TEST_F(Simulation, ASystemThatItsMaskHeldBackDoesNotTakeOverTheRunsOfOthers) {
    auto& heldBack = add(oneEachSecond());
    heldBack.renderMask = 1;
    add(oneEachSecond());
    step(1);
    // The masks 1 and 2 share no bit, so this system is skipped while the other one goes on
    // filling the shared buffer.
    step(1, 2);
    step(1, 2);
    EXPECT_THAT(quadsOf(heldBack), testing::IsEmpty());
    step(1);
    // One and not two: the particle from before the pause is gone, and only the new birth counts.
    EXPECT_EQ(heldBack.liveCount, 1u);
}

TEST_F(Simulation, ASurfacePlacesAndTurnsEachParticleAfterFourDraws) {
    // The generator's first number is 0.72, which picks the third point.
    math::Matrix43 const sideways{{-math::vUnitY, math::vUnitX, math::vUnitZ, {0, 3, 0}}};
    // The first draw gives 0.72 * 3 = 2.16, hence index 2. That matrix turns the Y axis into X, so
    // a launch upwards with speed 2 becomes (2, 0, 0), and its offset of 3 adds to the node's
    // depth of -10.
    MeshSurface surface({math::mIdentity, math::mIdentity, sideways, math::mIdentity}, {4, 1, 1});
    EmitterDescription emitter = oneEachSecond();
    emitter.speed = 2;
    manager->createSystem(10, makeParams(emitter), &node, &surface, everyMaskBit);
    step(1);

    ParticleState const& particle = manager->systems().front()->particles().front();
    EXPECT_THAT(vectorOf(particle.position), IsNear(math::Vector3(0, 3, -10)));
    EXPECT_THAT(vectorOf(particle.velocity), IsNear(math::Vector3(2, 0, 0)));
    // A fresh generator starts in the same state as the one reset by Screen. After the 12 draws of
    // this birth both must agree, because one draw more or less would shift all later random
    // values.
    math::RandGen reference;
    for (int draw = 0; draw < 4 + 8; ++draw) {
        reference.getUInt32();
    }
    EXPECT_EQ(getRandGen().getUInt32(), reference.getUInt32());
}

} // namespace
} // namespace part::test
