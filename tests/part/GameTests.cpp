#include "tests/support/game/GameRun.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/Image.h"
#include "tools/builder/asset/AssetBuilder.h"
#include "tools/builder/gfx/TextureBuilder.h"
#include "tools/builder/part/EmitterLibrary.h"
#include "tools/builder/swf/MovieBuilder.h"

#include <gmock/gmock.h>

namespace {

using support::isNear;
using support::Rgb;

constexpr Rgb black{0, 0, 0};
constexpr Rgb red{255, 0, 0};

/// The real game, whose camera looks along +Z and shows the origin in the middle of 640 by 360 pixels.
class EffectsInTheGame : public testing::Test {
protected:
    EffectsInTheGame() {
        writeEmitters();
        writeStatue();
        builder::TextureBuilder("white", builder::Texels::filled(2, 2, gfx::opaqueWhite))
            .writeTo(game.dataPath());
        builder::MovieBuilder badge("badge", 40, 40);
        badge.root().place(badge.rectangle({0, 0, 40, 40}, {.color = 0xFFFF00FF}));
        badge.writeTo(game.dataPath());
        game.writeData("scripts/Stage.lua", support::readSourceFile("tests/part/scripts/Stage.lua"));
    }

    void writeEmitters() const {
        builder::EmitterLibrary library;
        library.atlas.addFrame("square", 8, [](float, float) { return gfx::Color{1, 1, 1, 1}; });
        // These have one particle that stays, so that they look the same in every frame.
        auto const addPatch = [&](char const* name, gfx::Argb color) -> builder::EmitterDescription& {
            builder::EmitterDescription& patch = library.emitters.emplace_back(name, "square");
            patch.color = color;
            patch.intensity = patch.timeLife = 1e8f;
            patch.maxParticlesCount = 1;
            return patch;
        };
        addPatch("blended_back", 0xFFFF0000);
        addPatch("blended_front", 0x8000FF00);
        addPatch("additive_back", 0xFFFF0000);
        addPatch("additive_front", 0x8000FF00).isAdditive = true;
        // This one is red for as long as it runs, and gone a moment after it has been stopped.
        builder::EmitterDescription& flame = addPatch("flame", 0xFFFF0000);
        flame.intensity = 20000;
        flame.timeLife = 0.003f;
        flame.maxParticlesCount = 0;
        library.writeCompiled(game.dataPath());
    }

    /// Two dark blocks at X = 2 and -2, and a flame two units above the origin.
    void writeStatue() const {
        builder::Image image;
        builder::AssetBuilder statue(image, "statue");
        for (auto const& [name, x] : {std::pair(std::string("left"), 2.0f), {std::string(128, 'r'), -2.0f}}) {
            auto& node = statue.addNode(name, statue.root(), math::translationMatrix({x, 0, 0}));
            statue.addSubMesh(name, node, builder::box(1, 1, 1), {.color = {0, 0, 0.25f, 1}});
        }
        statue.addVfxLink("head", statue.addNode("head", statue.root(), math::translationMatrix({0, 2, 0})),
                          "flame");
        statue.finish();
        game.writeData("statue", builder::dataFile("statue", image));
    }

    /// The script waits for each screenshot before it sets up the next.
    testing::AssertionResult run(std::string const& script, std::vector<std::string> const& shots) {
        support::Events events;
        for (std::string const& shot : shots) {
            events.idle(320).then("shot " + shot + ".png");
        }
        std::string const lines = events.thenQuit();
        std::string const withoutQuit = lines.substr(0, lines.rfind('\n', lines.size() - 2) + 1);
        return game.runScript("tests/part/scripts/" + script, withoutQuit);
    }

    /// The colour at a point of the plane Z = 0.
    Rgb seen(std::string const& shot, int x, int y) const {
        constexpr int pixelsPerUnit = 43;
        return game.shot(shot + ".png").at(320 - x * pixelsPerUnit, 180 - y * pixelsPerUnit);
    }

    support::GameRun game;
};

TEST_F(EffectsInTheGame, ParticlesBlendAddAndGoWhenTheyAreStoppedOrForgotten) {
    ASSERT_TRUE(run("Particles.lua", {"playing", "stopped"}));
    EXPECT_THAT(seen("playing", 4, 0), isNear({127, 128, 0}));
    EXPECT_THAT(seen("playing", 2, 0), isNear({255, 128, 0}));
    EXPECT_THAT(seen("playing", 3, 2), isNear(black));
    // An effect that is stopped, one that is forgotten, and a system of the library's own.
    for (int const x : {0, -2, -4}) {
        EXPECT_THAT(seen("playing", x, 0), isNear(red)) << x;
    }
    support::Picture const stopped = game.shot("stopped.png");
    EXPECT_EQ(stopped.count(black, stopped.area()), 640 * 360);
}

TEST_F(EffectsInTheGame, AnAssetIsTintedAndLitAndPlaysItsLinkedEffect) {
    ASSERT_TRUE(run("Statue.lua", {"plain", "tinted", "lit", "animated", "restored"}));
    Rgb const plain = seen("plain", 2, 0);
    EXPECT_THAT(seen("plain", 0, 2), isNear(black));
    EXPECT_THAT(seen("tinted", 0, 2), isNear(red));
    EXPECT_THAT(seen("tinted", 2, 0), isNear({0, 255, 0}));
    EXPECT_THAT(seen("tinted", -2, 0), isNear(plain));
    EXPECT_THAT(seen("lit", -2, 0), isNear({0, 0, std::min(plain.blue + 128, 255)}));
    EXPECT_THAT(seen("lit", 0, 2), isNear(black));
    EXPECT_THAT(seen("animated", -2, 0), isNear({128, 0, plain.blue / 2}));
    EXPECT_THAT(seen("animated", 0, 2), isNear(red));
    EXPECT_THAT(seen("restored", 2, 0), isNear(plain));
    EXPECT_THAT(seen("restored", 0, 2), isNear(black));
}

TEST_F(EffectsInTheGame, BillboardsFaceTheCameraAndOverlaysFollowTheirNode) {
    ASSERT_TRUE(run("Billboards.lua", {"shown", "changed"}));
    EXPECT_THAT(seen("shown", 4, 0), isNear({255, 0, 128}));
    // Two units wide and one high, and twice as large for being moved half-way to the camera.
    support::Picture const shown = game.shot("shown.png");
    EXPECT_NEAR(shown.count({0, 255, 0}, {0, 180, 640, 1}), 174, 2);
    EXPECT_NEAR(shown.count({0, 255, 0}, {320, 0, 1, 360}), 87, 2);
    EXPECT_THAT(seen("shown", -4, 2), isNear({255, 0, 255}));

    EXPECT_THAT(seen("changed", 0, 0), isNear(black));
    EXPECT_THAT(seen("changed", -4, 2), isNear(black));
    EXPECT_THAT(seen("changed", -4, -2), isNear({255, 0, 255}));
}

TEST_F(EffectsInTheGame, ARestartDropsCallbacksAndAnimators) {
    ASSERT_TRUE(run("Restart.lua", {"before", "after"}));
    EXPECT_THAT(seen("before", 2, 0), isNear(red));
    EXPECT_LT(seen("after", 2, 0).red, 10);
}

} // namespace
