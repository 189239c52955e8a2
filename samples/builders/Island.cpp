// The floating island on which the duel is fought, with the sky and the cameras "duel" and "menu".

#include "samples/builders/Lathe.h"
#include "samples/builders/Model.h"

#include <cmath>

namespace samples {
namespace {

using builder::BoneMotion;
using builder::turn;

constexpr float fieldOfView = math::pi / 4;
constexpr float aspect = 16.0f / 9;
// The motions below make whole turns and swings in this time, so the loop ends in the pose that it
// starts with.
constexpr float loopSeconds = 24;

builder::MeshMaterial const rock = {{0.13f, 0.1f, 0.24f, 1}};
builder::MeshMaterial const stone = {{0.24f, 0.21f, 0.4f, 1}};
builder::MeshMaterial const paving = {{0.13f, 0.12f, 0.28f, 1}};
builder::MeshMaterial const amethyst = {{0.62f, 0.36f, 0.9f, 1}};

// Both points share `x`, so a camera with another `x` is shifted sideways and looks in the same
// direction.
gfx::SceneNode& addCamera(Model& island, std::string const& name, float x) {
    gfx::SceneNode& node = island.asset().addNode(name, island.root(), looking({x, 3, 8}, {x, 0.95f, 0}));
    island.asset().addCamera(name, {node, fieldOfView, aspect});
    return node;
}

/// A picture far in front of the camera, with a margin for the other camera and for shaking.
void addSky(Model& island, gfx::SceneNode& camera) {
    constexpr float distance = 80;
    constexpr float margin = 1.06f;
    // The field of view is taken as vertical: 2 * 80 * tan(22.5°) is about 66.3, and 70.2 with the
    // margin. The width grows from 117.8 to 124.9, some 3.5 on either side, which covers the 2.4
    // between the cameras and leaves about 1 for shaking.
    float const height = 2 * distance * std::tan(fieldOfView / 2) * margin;
    builder::Triangles sky = builder::rectangle(height * aspect, height);
    for (builder::MeshVertex& vertex : sky.vertices) {
        // Without a normal only the ambient light reaches it.
        std::ranges::fill(vertex.normal, 0.0f);
    }
    // Hangs on the camera's node, so it follows that camera's movements.
    island.addPiece(camera, {0, 0, -distance}, sky, {.texturePath = "Textures/sky.tex"});
}

void addGround(Model& island, builder::ClipDescription& loop) {
    gfx::SceneNode& root = island.root();
    island.addPiece(root, {}, lathe({{0, -3}, {1.3f, -1.9f}, {2.5f, -0.9f}, {2.9f, -0.35f}}, 9), rock);
    // Starts slightly below the top of the rock and hides its edge: the flat sides of this ring
    // are at least 2.94 from the centre, and the rock's corners only 2.9. The profile then steps
    // inwards to a ledge at -0.2 and up to the floor at 0.
    island.addPiece(root, {}, lathe({{3, -0.4f}, {3, -0.2f}, {2.5f, -0.2f}, {2.5f, 0}, {2.25f, 0}}, 16),
                    stone);
    // Begins at the radius where the stone ends and has as many sides, so the edges meet without
    // gaps.
    island.addPiece(root, {}, lathe({{2.25f, 0}, {0, 0}}, 16), paving);

    // Raised a little above the paving, because two surfaces at the same height would flicker.
    island.addPiece(
        island.addBone("runes", root, {0, 0.02f, 0}), {}, builder::rectangle(4.3f, 4.3f),
        {.color = {0.3f, 0.75f, 1, 0.9f}, .texturePath = "Textures/runes.tex", .isTransparent = true});
    // The turn by -90 degrees lays the upright rectangle flat, and the other spins it once per
    // loop: by 90 degrees after 6 of the 24 seconds.
    loop.bones["runes"] = [](float seconds) {
        return BoneMotion{.rotation =
                              turn(math::vUnitY, 360 * seconds / loopSeconds) * turn(math::vUnitX, -90)};
    };
}

/// A pillar with a crystal that hovers above it.
void addPillar(Model& island, builder::ClipDescription& loop, math::Vector3 const& foot, float height) {
    // `height` must be more than 0.5, or the ring at `height - 0.2` would fall below the one at
    // 0.3. The last point closes the top.
    island.addPiece(
        island.root(), foot,
        lathe(
            {{0.28f, 0}, {0.28f, 0.2f}, {0.18f, 0.3f}, {0.15f, height - 0.2f}, {0.27f, height}, {0, height}},
            6),
        stone);

    // The number is unique because each pillar adds one bone to the loop. The runes are there
    // already, so the first crystal is "crystal1".
    std::string const name = "crystal" + std::to_string(loop.bones.size());
    // Half the crystal is 0.35 tall and it sinks by up to 0.07, so at least 0.08 stays free above
    // the pillar.
    gfx::SceneNode& bone = island.addBone(name, island.root(), foot + math::vUnitY * (height + 0.5f));
    island.addPiece(bone, {}, crystal(0.19f, 0.7f), amethyst);
    // Copies the number, since `foot` is a reference to a temporary that is gone when the clip is
    // built. Different values keep the crystals from bobbing in step.
    loop.bones[name] = [phase = foot.x](float seconds) {
        float const turns = seconds / loopSeconds;
        // Six swings and four turns per loop. A fraction of either would make the crystal jump
        // when the loop restarts.
        return BoneMotion{.offset = math::vUnitY * (0.07f * std::sin(12 * math::pi * turns + phase)),
                          .rotation = turn(math::vUnitY, 4 * 360 * turns)};
    };
}

void buildIsland(Folders const& folders) {
    Model island("island");
    builder::ClipDescription loop = {.duration = loopSeconds, .frameRate = 10};
    addSky(island, addCamera(island, "duel", 0));
    addCamera(island, "menu", -2.4f);
    addGround(island, loop);
    // Mirrors two pillars to the left and right. Their feet are about 2.67 and 2.72 from the
    // centre, which is on the stone ledge between 2.5 and 3 at a height of -0.2.
    for (float side : {-1.0f, 1.0f}) {
        addPillar(island, loop, {side * 2.65f, -0.2f, 0.3f}, 1.1f);
        addPillar(island, loop, {side * 1.85f, -0.2f, -2}, 1.7f);
    }
    island.addAmbientLight({1, 1, 1, 1});
    island.addSunlight({5, 3, 2}, {1.1f, 0.85f, 0.7f, 1});
    // Comes last, when `loop` has the motions of all the bones.
    island.write(folders, island.animation().loop(island.animation().addClip("loop", loop)));
}

Builder const island(buildIsland);

} // namespace
} // namespace samples
