/*
 * Builds mesh images with a builder, loads them and checks the pixels, draw calls, allocations and
 * logs that follow. In the usual path a test describes nodes and sub-meshes, load() writes and
 * loads the image and puts the mesh into the scene, and drawScene() renders that scene and returns
 * a picture. Some tests change, damage or hand-assemble the image instead. Scene, camera, lights
 * and queue live in the fixture, so what a test does to them stays in force for its later
 * pictures.
 */
#include "asset/detail/RenderQueue.h"
#include "datacompile/Loader.h"
#include "datamng/LoadFile.h"
#include "gfx/RenderQueue.h"
#include "light/LightContext.h"
#include "tests/gfx/DrawingFixture.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/AlignedImage.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/data/HandImage.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/memory/PoolBalance.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/gfx/MeshBuilder.h"
#include "tools/builder/gfx/TextureBuilder.h"

using builder::rectangle;
using gfx::light::LightSource;
using light::LightContext;
using math::translationMatrix;
using mesh::Mesh;

namespace {

/// The camera looks at the origin from +Z, and one unit is eight pixels.
class Meshes : public DrawingFixture {
protected:
    Meshes() {
        camera.lookAt({0, 0, 10}, math::vZero, math::vUnitY);
        camera.setOrthographic(8, 1);
        builder::TextureBuilder("four", builder::Texels::fromArgb(2, 2, fourColors)).writeTo(data.path());
    }

    // Writes the finished image to the data folder and loads it back, so the result is the loaded
    // mesh and not the one in the image. Nodes and sub-meshes must be described before this call.
    // The mesh belongs to file and is listed in scene, where drawPasses() finds it.
    Mesh& load() {
        build.finish();
        data.writeImage("/mesh", image);
        file = datamng::loadFile<Mesh>("/mesh");
        scene.append(*file.get());
        return *file.get();
    }

    Picture drawScene() {
        screen.nextFrame();
        drawPasses();
        return screen.capture();
    }

    // Runs the steps of one frame without starting a frame or reading pixels, so that a test can
    // draw more around them. World matrices are updated first because the queue sorts and culls by
    // places in the world. Opaque items come before transparent ones, which blend with what is
    // already behind them.
    void drawPasses() {
        scene.updateWorldMatrices();
        lights.apply(&camera);
        queue.collect(scene);
        queue.drawOpaque(camera);
        queue.drawTransparent(camera);
        queue.end();
    }

    gfx::SceneNode& nodeAt(std::string const& name, math::Vector3 const& position) {
        return build.addNode(name, build.root(), translationMatrix(position));
    }

    /// Half-transparent panes before an opaque wall, listed in an order that is right neither way.
    void describePanes() {
        build.addSubMesh("middle", nodeAt("middle", {0, 0, 2}), rectangle(2, 2), {{0, 1, 0, 0.5f}, {}, true});
        build.addSubMesh("near", nodeAt("near", {0, 0, 3}), rectangle(2, 2), {{1, 0, 0, 0.5f}, {}, true});
        build.addSubMesh("far", nodeAt("far", {0, 0, 1}), rectangle(2, 2), {{0, 0, 1, 0.5f}, {}, true});
        build.addSubMesh("wall", build.root(), rectangle(4, 4), {{0, 0, 0, 1}});
    }

    /// A finder of these lights, as an asset has one.
    LightContext::Lights const* finderOf(std::span<LightSource> sources) {
        // The finder holds pointers to the caller's light sources, so these must outlive its use.
        // Each call makes a new finder, and two finders can name the same lights.
        auto& finder = lightImage.add<LightContext::Lights>();
        std::ranges::transform(sources, lightImage.makeArray(finder.items, sources.size()).begin(),
                               [](LightSource& source) { return &source; });
        return &finder;
    }

    support::DataFolder data;
    builder::Image image;
    builder::Image lightImage;
    builder::MeshBuilder build{image, "mesh"};
    datamng::ExtPtr<Mesh> file;
    cam::Camera camera;
    asset::detail::PtrArray scene;
    asset::detail::RenderQueue queue;
    LightContext lights;
};

TEST_F(Meshes, ATexturedOneFollowsItsNodesAndItsFlags) {
    gfx::SceneNode& hand = build.addNode("hand", nodeAt("arm", {-2, 0, 0}), translationMatrix({0, 2, 0}));
    build.addSubMesh("glove", hand, builder::box(2, 2, 2), {.texturePath = "Textures/four.tex"});
    Mesh& mesh = load();
    EXPECT_THAT(corners(drawScene(), {8, 8, 16, 16}), areTheFourColors());

    // The hand follows its arm to (3, 1). With eight pixels to the unit, the square's left edge is
    // at 32 + (3 - 1) * 8 = 48 and its top at 32 - (1 + 1) * 8 = 16.
    mesh.findNode("arm")->setLocalMatrix(translationMatrix({3, -1, 0}));
    Picture const moved = drawScene();
    EXPECT_THAT(corners(moved, {48, 16, 16, 16}), areTheFourColors());
    EXPECT_EQ(moved.count(rgb(black), wholeScreen), side * side - 16 * 16);

    auto const drawCalls = [&] {
        uint32_t const before = gfx::ios::oes20::drawCallCount();
        drawScene();
        return gfx::ios::oes20::drawCallCount() - before;
    };
    mesh.findSubMesh("glove")->setVisible(false);
    EXPECT_EQ(drawCalls(), 0u);
    mesh.findSubMesh("glove")->setVisible(true);
    mesh.setActive(false);
    EXPECT_EQ(drawCalls(), 0u);
    mesh.setActive(true);
    EXPECT_EQ(drawCalls(), 1u);
    // The glove's centre is now at x = 5.5 and its left edge at 4.5, past the edge of the view at
    // 4.
    mesh.root->setLocalMatrix(translationMatrix({2.5f, 0, 0}));
    EXPECT_EQ(drawCalls(), 0u) << "it is out of view";
}

TEST_F(Meshes, AreLitByEachKindOfLight) {
    build.addSubMesh("wall", build.root(), rectangle(16, 16));
    Mesh& mesh = load();
    gfx::SceneNode sun, lamp;
    // Sixty degrees off the wall's normal.
    sun.setLocalMatrix({{{0.5f, 0, -0.866f}, {0, 1, 0}, {0.866f, 0, 0.5f}, {50, 50, 50}}});
    lamp.setLocalMatrix(translationMatrix({0, 0, 8}));
    // The lights' nodes aren't part of the scene, so drawPasses() doesn't update their world
    // matrices and the test has to.
    sun.updateWorldMatrix();
    lamp.updateWorldMatrix();
    LightSource sources[] = {{LightSource::Ambient, sun, {0.25f, 0, 0, 1}},
                             {LightSource::Directional, sun, {0, 1, 0, 1}},
                             {LightSource::Point, lamp, {0, 0, 1, 1}, 2 * std::sqrt(3.0f) * 8}};
    ASSERT_TRUE(lights.addLights(finderOf(sources)));
    // The lamp reaches the corners at half its range, and at the angle of a cube's diagonal.
    EXPECT_THAT(drawScene().at(32, 32), isNear({64, 128, 74}, 2));

    // The wall turns to face the sun, and is made flatter, which must not bend its normals.
    math::Matrix43 turned = sun.getLocalMatrix();
    turned.rows[2] *= 0.1f;
    turned.translation() = math::vZero;
    mesh.root->setLocalMatrix(turned);
    camera.lookAt({3, 4, 20}, math::vZero, math::vUnitY);
    // This finder is new and names the lamp alone, so removal goes by the light and not by the
    // finder it was added with.
    lights.removeLights(finderOf(std::span(sources).last(1)));
    EXPECT_THAT(drawScene().at(32, 32), isNear({64, 255, 0}, 2));

    gfx::Material& material = *mesh.subMeshes[0].items[0].material;
    float const boost = 0.25f;
    material.setFloats(material.getValidIndex("addAmbient"), &boost, 1);
    EXPECT_THAT(drawScene().at(32, 32), isNear({128, 255, 64}, 2));
    // Alpha is the share of the new colour: half of (128, 255, 64) plus half of (0, 0, 255) is
    // (64, 128, 160).
    material.setVector4(material.getValidIndex("animColor"), {0, 0, 1, 0.5f});
    EXPECT_THAT(drawScene().at(32, 32), isNear({64, 128, 160}, 2));
}

TEST_F(Meshes, AnAssetsLightsJoinAllOrNoneAndOnlyOnce) {
    support::LogCapture log;
    gfx::SceneNode node;
    std::vector<LightSource> sources(LightContext::capacity + 1, {LightSource::Point, node, {}});
    auto const* const firstFive = finderOf(std::span(sources).first(5));
    EXPECT_TRUE(lights.addLights(firstFive));
    EXPECT_TRUE(lights.addLights(firstFive));
    EXPECT_TRUE(lights.addLights(nullptr));
    EXPECT_FALSE(lights.addLights(finderOf(sources)));
    EXPECT_TRUE(log.contains("Lights buffer is full!"));
    EXPECT_EQ(lights.size(), 5u);
    lights.removeLights(finderOf(sources));
    EXPECT_EQ(lights.size(), 0u);
}

TEST_F(Meshes, TransparentItemsComeLastAndFromFarToNearInBothQueues) {
    describePanes();
    Mesh& mesh = load();
    gfx::RenderQueue userQueue(2, 3);
    auto const drawUserQueue = [&](uint32_t groupOfFarPane) {
        screen.nextFrame();
        for (mesh::SubMesh const& subMesh : mesh.subMeshes) {
            userQueue.add(subMesh.items[0], &subMesh == mesh.findSubMesh("far") ? groupOfFarPane : 0);
        }
        // Its list is full by now, or doesn't exist.
        userQueue.add(mesh.subMeshes[0].items[0], groupOfFarPane * 2);
        // Rendering has to leave the queue empty, because the next call fills the same lists of
        // three again.
        userQueue.render(&camera);
        return screen.capture().at(32, 32);
    };

    // From far to near over black, blue gives (0, 0, 128), green then (0, 128, 64) and red (128,
    // 64, 32).
    EXPECT_THAT(drawScene().at(32, 32), isNear({128, 64, 32}, 2));
    EXPECT_THAT(drawUserQueue(0), isNear({128, 64, 32}, 2));
    // The far pane is now in group 1, which is drawn after group 0, so its blue comes on top:
    // (128, 64, 0) becomes (64, 32, 128).
    EXPECT_THAT(drawUserQueue(1), isNear({64, 32, 128}, 2));
    // The bias makes the near pane count as the farthest. Red is drawn first and fades to 32, and
    // green comes last.
    mesh.findNode("near")->setSortBias(1000);
    EXPECT_THAT(drawScene().at(32, 32), isNear({32, 128, 64}, 2));

    for (mesh::SubMesh const& subMesh : mesh.subMeshes) {
        userQueue.add(subMesh.items[0]);
    }
    userQueue.clear();
    uint32_t const drawCalls = gfx::ios::oes20::drawCallCount();
    userQueue.render(&camera);
    EXPECT_EQ(gfx::ios::oes20::drawCallCount(), drawCalls);
}

TEST_F(Meshes, TransparentItemsOfOneNodeAreSortedByTheirOwnPlaces) {
    // The vertices are moved and the node is not, so both panes share the root's origin and differ
    // in depth by their geometry alone. A thin box has a face on either side, so it can be seen
    // from both cameras.
    auto const paneAt = [](float z) {
        builder::Triangles pane = builder::box(2, 2, 0.1f);
        for (builder::MeshVertex& vertex : pane.vertices) {
            vertex.position[2] += z;
        }
        return pane;
    };
    build.addSubMesh("front", build.root(), paneAt(1), {{1, 0, 0, 0.5f}, {}, true});
    build.addSubMesh("back", build.root(), paneAt(-1), {{0, 0, 1, 0.5f}, {}, true});
    load();
    EXPECT_THAT(drawScene().at(32, 32), isNear({128, 0, 64}, 2));
    camera.lookAt({0, 0, -20}, math::vZero, math::vUnitY);
    EXPECT_THAT(drawScene().at(32, 32), isNear({64, 0, 128}, 2));
}

TEST_F(Meshes, AFrameAllocatesNothingAndIsTheSameAfterTheBackground) {
    describePanes();
    build.addSubMesh("box", nodeAt("box", {2, 2, 0}), builder::box(3, 3, 3),
                     {.texturePath = "Textures/four.tex"});
    load();
    camera.setCustomProjection(nullptr);
    gfx::tex::Texture* const icon = makeFourColors();
    auto const drawFrame = [&] {
        screen.nextFrame(0xFF203040);
        drawPasses();
        drawQuad({2, 40, 20, 20}, 0xC0FFFFFF, icon);
        hud->flush();
    };
    drawFrame();
    Picture const before = screen.capture();
    ASSERT_GT(before.count(rgb(green), {32, 0, 32, 32}), 20);

    gfx::ResourceUnloader::unloadAll();
    EXPECT_EQ(icon->getGlName(), 0u);
    gfx::ResourceUnloader::reloadAll();
    drawFrame();
    EXPECT_EQ(screen.capture().countDifferences(before, wholeScreen, 0), 0);

    // Counting starts after two frames, so what is allocated on first use isn't included. For the
    // same reason drawFrame() leaves capture() to the caller.
    support::AllocationCounter allocations;
    drawFrame();
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
}

TEST_F(Meshes, AnInstanceMovesAndChangesOnItsOwn) {
    gfx::geo::Geometry& square = build.addGeometry(rectangle(2, 2));
    gfx::Material& shared = build.addMaterial({.texturePath = "Textures/four.tex"});
    build.addSubMesh(
        "pair", {{nodeAt("left", {-2, 2, 0}), square, shared}, {nodeAt("right", {2, 2, 0}), square, shared}});
    Mesh& original = load();
    drawScene();

    support::PoolBalance balance;
    Mesh* first = datainstance::clone(&original);
    first->findNode("right")->setSortBias(5);
    // A copy of a copy whose source is destroyed at once: anything the second still borrowed from
    // the first would be gone when it is drawn.
    Mesh* copy = datainstance::clone(first);
    datainstance::destroy(first);
    EXPECT_EQ(copy->findNode("right")->getSortBias(), 5);
    scene.append(*copy);
    // The copy's right node ends at (0, 2 - 4) = (0, -2), the square from (24, 40). The original's
    // stays at (2, 2), the square from (40, 8).
    copy->root->setLocalMatrix(translationMatrix({0, -4, 0}));
    copy->findNode("right")->setLocalMatrix(translationMatrix({0, 2, 0}));
    ASSERT_EQ(copy->findSubMesh("pair"), &copy->subMeshes[0]);
    gfx::Material& material = *copy->subMeshes[0].items[0].material;
    // Multiplying by cyan turns red to black and yellow to green, and leaves green and blue. The
    // original keeps its colours, so the copy must have a material of its own.
    material.setVector4(material.getValidIndex("diffuseColor"), {0, 1, 1, 1});
    {
        Picture const picture = drawScene();
        EXPECT_THAT(corners(picture, {40, 8, 16, 16}), areTheFourColors());
        EXPECT_THAT(corners(picture, {24, 40, 16, 16}),
                    testing::ElementsAre(is(black), is(green), is(blue), is(green)));
    }

    scene.erase(*copy);
    EXPECT_FALSE(scene.contains(*copy));
    EXPECT_TRUE(scene.contains(original));
    datainstance::destroy(copy);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(Meshes, UnloadingOneCutsItsLinksToOtherNodes) {
    nodeAt("hand", math::vZero);
    Mesh& mesh = load();
    gfx::SceneNode carrier, effect;
    // The mesh is linked to outside nodes both ways: its root hangs on one, and another hangs on
    // its hand. Unloading frees the nodes in between, so both outer ends have to be cleared.
    mesh.root->attachTo(carrier);
    effect.attachTo(*mesh.findNode("hand"));
    file.reset();
    EXPECT_EQ(carrier.getFirstChild(), nullptr);
    EXPECT_EQ(effect.getParent(), nullptr);
}

TEST_F(Meshes, DamagedOnesAreRefusedOrHarmless) {
    gfx::SceneNode& hand = build.addNode("hand", nodeAt("arm", {1, 0, 0}));
    build.addSubMesh("glove", hand, rectangle(1, 1), {.texturePath = "Textures/four.tex"});
    build.addSubMesh("pane", nodeAt("leg", {0, 1, 0}), rectangle(1, 1), {.isTransparent = true});
    build.finish();
    datamng::term();
    support::expectSurvivesDamage(builder::dataFile("/mesh", image),
                                  [&](auto& bytes) {
                                      DataManagerSession const session;
                                      data.write("mesh", bytes);
                                      auto const loaded = datamng::loadFile<Mesh>("/mesh");
                                      // Whatever the loader accepts is cloned, searched and drawn,
                                      // so that damage it let through shows up here. The copy
                                      // leaves the scene before it is destroyed, or the next round
                                      // would draw it again.
                                      if (Mesh* copy = datainstance::clone(loaded.get())) {
                                          copy->findNode("hand");
                                          scene.append(*copy);
                                          drawPasses();
                                          scene.erase(*copy);
                                          datainstance::destroy(copy);
                                      }
                                      return !loaded.isNull();
                                  },
                                  {.maxTruncations = 50, .mutations = 1500});
}

TEST_F(Meshes, OneWithABadIndexOrFinderIsRefused) {
    gfx::geo::Geometry& square = build.addGeometry(rectangle(1, 1));
    build.addSubMesh("square", {{build.root(), square, build.addMaterial({})}});
    Mesh& mesh = build.finish();
    auto const loads = [&] {
        data.writeImage("/mesh", image);
        return !datamng::loadFile<Mesh>("/mesh").isNull();
    };

    // A rectangle has four vertices, so 3 is the last valid index and 4 is one past it.
    square.indices.back() = 4;
    EXPECT_FALSE(loads());
    square.indices.back() = 3;
    EXPECT_TRUE(loads());
    image.link(mesh.nodeFinder, reinterpret_cast<decltype(mesh.nodeFinder)>(mesh.subMeshFinder));
    EXPECT_FALSE(loads());
}

TEST_F(Meshes, LoadFromAnImageAssembledByHand) {
    support::LogCapture log;
    if (!cstl::hasBindingLayout) {
        GTEST_SKIP() << "the image is a 32-bit one";
    }
    // The blocks follow a table of 11 classes, padded to 16 bytes.
    enum Offset : uint32_t {
        // Up to block, an offset is the previous one plus the size of the object there: 96 + 160 =
        // 256. Raw data follows, such as three vertices of 24 bytes from 724 to 796, and three
        // two-byte indices padded to eight.
        node = 96,
        geometry = 256,
        mesh = 416,
        subMesh = 492,
        item = 508,
        material = 524,
        slot = 544,
        texture = 564,
        light = 600,
        sceneCamera = 628,
        block = 652,
        vertices = 724,
        indices = 796,
        texel = 804,
        name = 808,
        end = 820
    };
    support::HandBytes hand(end);

    // After the first word come pairs of type id and size, in the order of the objects. The last
    // pair has no type and covers the raw bytes from block to end. That makes 4 + 11 * 8 = 92
    // bytes before the padding.
    hand.put(0, 11 << 8 | 4, typeIdOfName("gfx::SceneNode"), 160, typeIdOfName("gfx::geo::Geometry"), 160,
             typeIdOfName("mesh::Mesh"), 76, typeIdOfName("mesh::SubMesh"), 16,
             typeIdOfName("gfx::RenderItem"), 16, typeIdOfName("gfx::Material"), 20,
             typeIdOfName("gfx::TextureSlot"), 20, typeIdOfName("gfx::tex::Texture"), 36,
             typeIdOfName("gfx::light::LightSource"), 28, typeIdOfName("gfx::camera::SceneCamera"), 24, 0,
             end - block);
    hand.put(node + 64, 1.f, 0, 0, 0, 0, 1.f, 0, 0, 0, 0, 1.f, 0, 2.f);
    hand.put(geometry + 16, -1.f, -1.f, 0, 0, 1.f, 1.f);
    hand.put(geometry + 48, 0x00030000, 0x0C030003);
    hand.put(geometry + 112, 24 << 16 | 2, 72, 0, 3);
    hand.link(geometry + 120, vertices);
    hand.link(geometry + 128, indices);
    // A zero inside a run keeps the place of a pointer: mesh + 8 gets 1, 0, 1, and the link goes
    // to mesh + 12. The run has to be put first, or it would overwrite the link.
    hand.put(mesh + 8, 1, 0, 1);
    hand.put(mesh + 72, 1);
    hand.link(mesh, name);
    hand.link(mesh + 4, node);
    hand.link(mesh + 12, subMesh);
    hand.put(subMesh + 4, 1, 0, 1);
    hand.link(subMesh + 8, item);
    hand.put(item + 12, 2);
    hand.link(item, material);
    hand.link(item + 4, geometry);
    hand.link(item + 8, node);
    hand.put(material + 16, 1 << 16 | 18);
    hand.link(material + 4, block);
    hand.link(material + 8, slot);
    hand.link(material + 12, name);
    hand.put(texture + 12, 1 << 16 | 1, 0, 0, 4);
    hand.link(texture + 20, name);
    hand.link(texture + 28, texel);
    hand.put(light + 4, 1, 0.5f, 1.f, 1.f);
    hand.link(light, node);
    hand.put(sceneCamera + 4, 0.5f, 2.f, 0, 1, 8.f);
    hand.link(sceneCamera + 12, node);
    hand.put(block, 1, 0x103, 0xC40620, 0, 1, 0x103, 0xC40620, 0, 0x9201, 1.f, 0.25f, 1.f, 1.f);
    hand.put(vertices, -1.f, -1.f, 0, 0, 0, 1.f, 1.f, -1.f, 0, 0, 0, 1.f, 0, 1.f, 0, 0, 0, 1.f);
    hand.put(indices, 1 << 16 | 0, 2, 0xFFC0FFFF, std::to_array("LitTextured"));

    support::AlignedImage const memory(hand.bytes);
    datacompile::Loader const loader(memory.data(), memory.size());
    ASSERT_TRUE(loader.isLoaded()) << log.text();
    EXPECT_EQ(loader.getObject<gfx::camera::SceneCamera>(sceneCamera)->size, 8);
    loader.getObject<gfx::Material>(material)->setTexture(0, loader.getObject<gfx::tex::Texture>(texture));
    lights.addLights(finderOf({loader.getObject<LightSource>(light), 1}));
    scene.append(*loader.getObject<Mesh>(mesh));
    // Light, tint and texel multiply: red is 0.5 * 1 * 1 = 0x80, green 1 * 0.25 * 1 = 0x40 and
    // blue 1 * 1 * 0xC0.
    EXPECT_THAT(drawScene().at(48, 34), is(0x8040C0));
    datacompile::Unloader(memory.data(), memory.size());
}

} // namespace
