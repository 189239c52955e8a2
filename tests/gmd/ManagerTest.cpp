/*
 * Exercises the debug drawing manager with probes that count their draw calls. A primitive given
 * to put belongs to the manager, which ages it in render by the time collected in tick and
 * destroys it when it expires; one given to add is only listed and stays the caller's. Weak
 * pointers show when something is destroyed without keeping it alive. Everything comes from one
 * memory pool of fixed size, so the tests also fill that pool and restart the manager.
 */
#include "gmd/Mark.h"
#include "gmd/ScreenPrimitives.h"
#include "gmd/Text.h"
#include "gmd/WorldPrimitives.h"
#include "tests/gmd/DebugStage.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/memory/PoolBalance.h"

#include <thread>

using gmd::Manager;

namespace {

/// Counts its drawings.
class Probe final : public gmd::PrimitiveBase<Probe> {
public:
    explicit Probe(int* drawings = nullptr) : _drawings(drawings) {}

    // Counts through the pointer without checking it, so a probe made without a counter must not
    // be drawn.
    void draw(cam::Camera*) override { ++*_drawings; }

private:
    int* _drawings;
};

class DebugDrawing : public DebugStage {
protected:
    cstl::WeakPtr<Probe> probe() { return Probe::create(&drawings); }

    int drawings = 0;
};

TEST_F(DebugDrawing, APrimitiveIsDrawnForItsLifetimeAndInOneFrameMore) {
    // A frame draws while the lifetime less the time of earlier frames is not negative. With steps
    // of 0.25, a lifetime of 1 gives 1, 0.75, 0.5, 0.25 and 0, so five frames; 0.1 gives one, and
    // -1 gives none.
    for (auto const& [lifetime, frames] : {std::pair(0.0f, 1), {0.1f, 1}, {1.0f, 5}, {-1.0f, 0}}) {
        drawings = 0;
        auto const shown = probe();
        cstl::WeakPtr const entry = manager().put(shown.get())->lifetime(lifetime);
        for (int frame = 0; frame < frames; ++frame) {
            draw(0.25f);
            EXPECT_TRUE(manager().has(shown.get()));
        }
        draw(0.25f);
        EXPECT_EQ(drawings, frames) << lifetime;
        EXPECT_FALSE(shown || entry) << lifetime;
    }
}

TEST_F(DebugDrawing, TicksAddUpUntilTheModeChangesAndAgeEvenWithoutACamera) {
    for (auto const secondMode : {Manager::TimeRunning, Manager::TimeIdle}) {
        auto const shown = probe();
        manager().put(shown.get())->lifetime(1);
        manager().tick(0.6f, Manager::TimeRunning);
        // In the same mode the ticks add up to 1.2 and outlast the lifetime of 1; a change of mode
        // keeps the sum from getting there.
        manager().tick(0.6f, secondMode);
        for (int frame = 0; frame < 3; ++frame) {
            manager().render(nullptr);
        }
        EXPECT_EQ(static_cast<bool>(shown), secondMode == Manager::TimeIdle);
    }
    EXPECT_EQ(drawings, 0);
}

TEST_F(DebugDrawing, APrimitiveIsListedOnceAndFreedOnce) {
    support::PoolBalance const balance(Manager::_gmdMemPool);
    auto const added = probe();
    // Removing a primitive that is not listed must do no harm.
    manager().rem(added.get());
    manager().add(added.get());
    manager().add(added.get());
    draw();
    manager().rem(added.get());
    draw();
    EXPECT_EQ(drawings, 1);

    cstl::WeakPtr const entry = manager().put(added.get());
    EXPECT_EQ(manager().put(added.get()), entry.get());
    // Destroying the primitive takes its entry along, so the draws below must not reach it.
    gmd::safeDestroy(added.get());
    EXPECT_FALSE(entry);
    draw();
    draw();
    EXPECT_EQ(drawings, 1);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(DebugDrawing, AFullPoolGivesDummiesAfterEveryStart) {
    for (int round = 0; round < 2; ++round) {
        start(16 * 1024);
        // Made while there is still room, so this one is real and can later be put into the full
        // pool.
        auto const last = probe();
        std::vector<void*> ballast;
        while (void* const block = Manager::_gmdMemPool->allocate(1, 1)) {
            ballast.push_back(block);
        }

        auto const dummy = probe();
        ASSERT_TRUE(dummy && dummy->isDummy());
        EXPECT_TRUE(gmd::Text::create("x")->text("y")->isDummy());
        EXPECT_TRUE(gmd::Mark::create()->text("y")->isDummy());
        EXPECT_TRUE(manager().put(dummy.get())->isDummy());
        EXPECT_FALSE(manager().has(dummy.get()));
        // The dummy is shared by failed creations, so destroying it has no effect.
        gmd::safeDestroy(dummy.get());
        EXPECT_TRUE(dummy);

        manager().addRenderSet("physics");
        EXPECT_FALSE(manager().isRenderSet("physics"));
        // There is no room for an entry, and since put takes ownership, the primitive is destroyed
        // instead of leaking.
        EXPECT_TRUE(manager().put(last.get())->isDummy());
        EXPECT_FALSE(last);
        for (void* const block : ballast) {
            Manager::_gmdMemPool->deallocate(block);
        }
    }
}

TEST_F(DebugDrawing, StoppingDestroysOnlyWhatWasPutAndTheRestMayFollowLater) {
    auto const added = probe();
    auto const put = probe();
    manager().add(added.get());
    manager().put(put.get());
    running.reset();
    EXPECT_FALSE(put);
    // Without a running manager, create gives null, not a dummy.
    EXPECT_FALSE(probe());
    ASSERT_TRUE(added);

    start();
    draw();
    EXPECT_EQ(drawings, 0);
    gmd::safeDestroy(added.get());
    EXPECT_FALSE(added);
}

TEST_F(DebugDrawing, RenderSetsCountByCaseAndByTheirFirst31Characters) {
    manager().addRenderSet("physics");
    manager().addRenderSet("physics");
    EXPECT_FALSE(manager().isRenderSet("Physics"));
    // Sets are not counted: one removal undoes both additions.
    manager().remRenderSet("physics");
    EXPECT_FALSE(manager().isRenderSet("physics"));
    EXPECT_TRUE(manager().isRenderSet(nullptr));

    manager().addRenderSet(std::string(40, 'x').c_str());
    // The 40 characters were stored as 31, so a name of 31 matches and one of 30 does not.
    EXPECT_TRUE(manager().isRenderSet(std::string(31, 'x').c_str()));
    EXPECT_FALSE(manager().isRenderSet(std::string(30, 'x').c_str()));
}

TEST_F(DebugDrawing, TheConsoleSwitchesRenderSets) {
    struct Case {
        char const* line;
        gmp::CommandResult result;
        bool isOn;
    };
    // The lines run in order on one manager, so the last one switches off what the line before it
    // switched on. Command words ignore case, and surplus words are ignored.
    for (auto const& [line, result, isOn] : {
             Case{"gmd", gmp::CMD_FAILED, false},
             {"gmd addset", gmp::CMD_FAILED, false},
             {"gmd show \"two words\"", gmp::CMD_FAILED, false},
             {"other addset \"two words\"", gmp::CMD_NOT_MINE, false},
             {"GMD ADDSET \"two words\" more", gmp::CMD_DONE, true},
             {"gmd remset \"two words\"", gmp::CMD_DONE, false},
         }) {
        EXPECT_EQ(gmp::dispatchCommand(line), result) << line;
        EXPECT_EQ(manager().isRenderSet("two words"), isOn) << line;
    }
}

TEST_F(DebugDrawing, WhatExpiresOnTheRenderThreadIsDestroyedOnTheManagersOwn) {
    auto const shown = probe();
    manager().put(shown.get())->lifetime(-1);
    std::thread([] { manager().render(nullptr); }).join();
    // The render thread only takes the expired primitive off the list; the next tick on this
    // thread destroys it.
    ASSERT_TRUE(shown);
    EXPECT_FALSE(manager().has(shown.get()));
    manager().tick(0, Manager::TimeRunning);
    EXPECT_FALSE(shown);
}

TEST_F(DebugDrawing, DrawingAllocatesNothing) {
    for (gmd::Primitive* const primitive : std::initializer_list<gmd::Primitive*>{
             gmd::Text::create("text")->border(true), gmd::Mark::create()->text("a\nb"),
             gmd::Sphere::create(), gmd::Capsule::create(), gmd::Rect::create()->solid(true),
             gmd::TexturedRect::create()}) {
        manager().put(primitive)->lifetime(10);
    }
    // One frame goes first so that anything set up on first use is not counted.
    draw();
    support::AllocationCounter const allocations;
    manager().render(&camera);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
}

} // namespace
