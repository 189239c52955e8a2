/*
 * Tests the asset manager and its references: loading and unloading, cloning, animation, particle
 * effects, scenes and damaged files. Slider assets are built in memory, written to a data folder
 * and loaded through the manager by name. A fake effect system stands in for the particles and
 * shows which of them play. Where drawing matters, the colour at one pixel tells which asset is on
 * top and which light reaches it. References and loads are counted apart, so many tests turn on
 * the order in which they are given up.
 */
#include "asset/AssetManager.h"
#include "cam/Camera.h"
#include "datamng/FileTable.h"
#include "tests/support/assets/SliderAsset.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/data/HandImage.h"
#include "tests/support/gl/GlScreen.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/memory/PoolBalance.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/asset/AssetBuilder.h"

#include <list>

namespace asset {
namespace {

using support::isNear;
using testing::ElementsAre;
using Ref = std::unique_ptr<AssetRef>;

constexpr char const* path = "/slider";
constexpr support::Rgb red = {255, 0, 0};
constexpr support::Rgb black = {0, 0, 0};

/// Knows every emitter but "smoke", unless told to.
class FakeEffects final : public IEffectSystem {
public:
    struct Effect {
        std::string name;
        bool isPlaying = true;
        gfx::SceneNode node = {};
    };

    // Installs itself as the current system and remembers the one before, so nested fakes must end
    // in reverse order.
    FakeEffects() : _previous(std::exchange(current, this)) {}
    ~FakeEffects() { current = _previous; }

    vfx::Particle* create(char const* name) override {
        if (!knowsSmoke && name == std::string_view("smoke")) {
            return nullptr;
        }
        live.emplace_back().name = name;
        // The handle is the address of the list's element. A std::list never moves its elements,
        // so handles stay valid while others come and go. Nobody may use one as a real particle.
        return reinterpret_cast<vfx::Particle*>(&live.back());
    }

    void destroy(vfx::Particle& effect) override {
        live.remove_if([&](Effect const& known) { return &known == &_of(effect); });
    }

    gfx::SceneNode& nodeOf(vfx::Particle& effect) override { return _of(effect).node; }
    void play(vfx::Particle& effect) override { _of(effect).isPlaying = true; }
    void stop(vfx::Particle& effect) override { _of(effect).isPlaying = false; }

    /// A digit for each effect, in the order they were made.
    std::string playing() const {
        std::string digits;
        for (Effect const& effect : live) {
            digits += effect.isPlaying ? '1' : '0';
        }
        return digits;
    }

    bool knowsSmoke = true;
    std::list<Effect> live;

private:
    static Effect& _of(vfx::Particle& effect) { return reinterpret_cast<Effect&>(effect); }

    IEffectSystem* _previous;
};

class Assets : public testing::Test {
protected:
    // The name's leading slash is skipped for the file in the data folder. Each call adds a load
    // that needs its own unload(), besides the reference it returns.
    Ref load(support::SliderOptions const& options = {}, char const* name = path) {
        data.write(name + 1, support::sliderAsset(name, options));
        EXPECT_TRUE(manager->load(name));
        return Ref(manager->getAsset(name));
    }

    static bool isFileLoaded() { return datamng::FileTable::instance()->isLoaded(path); }

    // Members are destroyed from the last to the first, so the manager goes while the effects and
    // the files still exist.
    support::DataFolder data;
    FakeEffects effects;
    cstl::ScopedSingleton<AssetManager> manager;
};

/// The screen comes first, because it must outlive the assets.
class DrawnAssets : protected support::GlScreen, public Assets {
protected:
    DrawnAssets() {
        camera.lookAt({0, 0, 10}, math::vZero, math::vUnitY);
        camera.setOrthographic(8, 1);
    }

    support::Rgb centre() {
        nextFrame();
        // An update of no time leaves animations where they are.
        manager->update(0);
        manager->render(&camera);
        return capture().at(32, 32);
    }

    cam::Camera camera;
};

TEST_F(Assets, EachLoadNeedsItsUnloadAndAReferenceKeepsTheFile) {
    support::LogCapture log(ovs::MSG_WARNING);
    Ref ref = load();
    EXPECT_TRUE(manager->load(path));
    EXPECT_EQ(manager->getAsset("/SLIDER"), nullptr);
    // One unload for the load in load() and one for the explicit load; the third has nothing left
    // to undo.
    EXPECT_TRUE(manager->unload(path) && manager->unload(path));
    EXPECT_FALSE(manager->unload(path));
    EXPECT_THAT(log.texts(), ElementsAre("asset /slider isn't found."));

    EXPECT_STREQ(ref->getMeshName(), path);
    Ref const copy(ref->clone());
    ref.reset();
    // Both loads are undone and the first reference is gone, so the clone alone keeps the file.
    EXPECT_TRUE(isFileLoaded());
    EXPECT_TRUE(Ref(copy->clone())->hasAnimState("slide"));

    EXPECT_FALSE(manager->load("/missing"));
    EXPECT_EQ(log.count("failed to load mesh from file /missing"), 1u);
}

TEST_F(Assets, OperationsSayWhyTheyDoNothing) {
    Ref const still = load({.isAnimated = false}, "/still");
    Ref const ref = load({.hasEffects = true});
    AssetRef const absent(datamng::ExtPtr<AssetRoot>("/absent"));
    // Starts after the references are made, so that it holds just what the operations below write.
    support::LogCapture log(ovs::MSG_WARNING);

    EXPECT_EQ(Ref(absent.clone())->getRoot(), nullptr);
    EXPECT_EQ(still->getAnimRate(), -1);
    still->playVfxOnNode("anything");
    EXPECT_EQ(ref->getCurrentAnimState(-1), nullptr);
    EXPECT_EQ(ref->getAnimStateMachineIndex("fly"), 0u);
    ref->setSubMeshVisibility("hat", true);
    ref->playVfxOnNode("eye");
    // The type must match the whole emitter name. The slider has "fire_small", which the prefix
    // "fire" would find, but no plain "fire".
    ref->playVfxByType("fire");
    ref->stopVfxByTypePrefix("ice");
    ref->deleteInst();
    EXPECT_FALSE(manager->addToScene(ref.get(), SCENE_ID_LAST, false));
    EXPECT_FALSE(manager->addToScene(nullptr, SCENE_ID_CHAR, false));
    manager->removeFromScene(ref.get(), SCENE_ID_CHAR);
    EXPECT_TRUE(manager->addToScene(ref.get(), SCENE_ID_CHAR, false));
    EXPECT_FALSE(manager->addToScene(ref.get(), SCENE_ID_CHAR, false));

    // One message for each refused call, in the order of the calls. Index -1 shows up as
    // 4294967295 because it is unsigned. Asking an asset without effects to play one is silent.
    EXPECT_EQ(log.texts(), (std::vector<std::string>{
                               "Asset /absent isn't loaded",
                               "Asset /still doesn't have anim network",
                               "getCurrentAnimState(): incorrect state machine index 4294967295",
                               "getAnimStateMachineIndex(): cannot find state fly",
                               "No submesh with name hat found in asset /slider",
                               "Failed to find vfxLink for node eye in /slider",
                               "Failed to find any vfxLink with emitter fire in /slider",
                               "Failed to find any vfxLink with prefix ice in /slider",
                               "deleteInst(): asset /slider isn't a clone",
                               "incorrect scene id 2",
                               "asset reference is null",
                               "trying to remove not-added asset",
                               "trying to add same asset second time",
                           }));
}

TEST_F(Assets, EffectLinksAreChosenByNodeEmitterOrPrefixAndClonesHaveTheirOwn) {
    Ref ref = load({.hasEffects = true});
    EXPECT_TRUE(manager->load(path));
    EXPECT_EQ(effects.playing(), "000");
    ref->playVfxOnNode("block");
    EXPECT_EQ(effects.playing(), "100");
    ref->playAllVfx();
    ref->stopVfxByTypePrefix("fire");
    // All three played before this. The first and the third have emitters that begin with "fire",
    // and the second goes on.
    EXPECT_EQ(effects.playing(), "010");

    support::LogCapture log;
    effects.knowsSmoke = false;
    Ref copy(ref->clone());
    EXPECT_EQ(log.count("Failed to find particle effect with name smoke"), 1u);
    copy->playVfxByType("fire_small");
    copy->playVfxByType("smoke");
    // The first three digits are the original's, untouched. The clone has two effects, since
    // "smoke" couldn't be made, and of these "fire_small" plays. Playing "smoke" on the clone
    // changes nothing.
    EXPECT_EQ(effects.playing(), "01001");
    EXPECT_EQ(effects.live.back().node.getParent(), copy->getRoot());

    copy.reset();
    EXPECT_EQ(effects.playing(), "010");
    ref.reset();
    EXPECT_TRUE(manager->unload(path) && manager->unload(path));
    EXPECT_EQ(effects.playing(), "");
}

TEST_F(Assets, ACloneLeavesNothingBehindAndSparesForeignNodes) {
    Ref const ref = load({.hasEffects = true, .hasLight = true});
    gfx::SceneNode foreign;
    // Counts from here, so the loaded asset's own blocks are left out and just the clone must be
    // given back in full.
    support::PoolBalance const balance;
    AssetRef* const copy = ref->clone();
    // The foreign node lives on the stack, so the clone must let go of it without freeing it. The
    // "eye" is the opposite case: detached from the tree, but still the clone's to free.
    foreign.attachTo(*copy->findNode("block"));
    copy->findNode("eye")->detach();
    copy->deleteInst();
    EXPECT_EQ(foreign.getParent(), nullptr);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(Assets, AnAssetTooLargeToCloneGivesNothing) {
    builder::Image image;
    builder::AssetBuilder crowd(image, "crowd");
    // Together with the root, this is one node more than the pointer translator can hold. Loading
    // still works; cloning must give up and return what it took.
    for (uint32_t i = 0; i < datainstance::PointerTranslator::maxEntries; ++i) {
        crowd.addNode("node", crowd.root());
    }
    crowd.finish();
    data.writeImage(path, image);
    ASSERT_TRUE(manager->load(path));
    support::PoolBalance const balance;
    EXPECT_EQ(Ref(manager->getAsset(path))->clone(), nullptr);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(Assets, AnimationTakesAtMostASecondAtItsRate) {
    Ref const ref = load();
    manager->addToScene(ref.get(), SCENE_ID_SCENE, false);
    ref->setAnimState("slide");
    ref->setAnimRate(0.1f);
    manager->update(5);
    EXPECT_NEAR(ref->findNode("block")->getPos().x, 1, 0.01f);

    manager->addToScene(ref.get(), SCENE_ID_CHAR, false);
    // Adding the asset to another scene has left it at "rest", so "slide" is set again.
    EXPECT_STREQ(ref->getCurrentAnimState(0), "rest");
    ref->setAnimState("slide");
    manager->update(1);
    EXPECT_NEAR(ref->findNode("block")->getPos().x, 1, 0.01f) << "both scenes have moved it";
}

TEST_F(DrawnAssets, CharactersCoverTheSceneAndFreedAssetsTakeTheirLightsAlong) {
    Ref const ref = load({.hasLight = true});
    Ref lamp(ref->clone());
    lamp->getRoot()->setPos({0, 0, -5});
    manager->addToScene(ref.get(), SCENE_ID_SCENE, false);
    EXPECT_THAT(centre(), isNear(red));

    // The last argument says whether the asset's lights join the scene. Under a green light a red
    // surface turns black, which tells it from an unlit one.
    manager->addToScene(lamp.get(), SCENE_ID_CHAR, true);
    EXPECT_THAT(centre(), isNear(black)) << "further away, unlit by its green light, and yet on top";
    lamp->hideAllSubMeshes();
    EXPECT_THAT(centre(), isNear(red));
    // The lamp's meshes stay hidden, so what turns black is the first asset, now under the lamp's
    // light.
    manager->addToScene(lamp.get(), SCENE_ID_SCENE, true);
    EXPECT_THAT(centre(), isNear(black));

    lamp.reset();
    EXPECT_THAT(centre(), isNear(red));
    // Unloading takes the asset out of its scene even though ref still exists.
    manager->unload(path);
    EXPECT_THAT(centre(), isNear(black));
}

TEST_F(DrawnAssets, TheLastReferenceTakesItsAssetOutOfTheScenes) {
    Ref ref = load();
    manager->unload(path);
    manager->addToScene(ref.get(), SCENE_ID_CHAR, true);
    EXPECT_THAT(centre(), isNear(red));
    // The manager takes over the released pointer and deletes it. The file was already unloaded,
    // so with this last reference it goes too.
    manager->deleteAssetRef(ref.release());
    EXPECT_FALSE(isFileLoaded());
    EXPECT_THAT(centre(), isNear(black));
}

TEST_F(DrawnAssets, AFullSceneRefusesMoreAndItsFramesAllocateNothing) {
    Ref const ref = load({.hasLight = true});
    std::vector<Ref> crowd;
    for (int i = 0; i < 32; ++i) {
        // The vector may move its pointers as it grows, but the references themselves stay put, so
        // the manager's pointers remain valid.
        ASSERT_TRUE(manager->addToScene(crowd.emplace_back(ref->clone()).get(), SCENE_ID_SCENE, false));
        crowd.back()->tryAnimTransition("slide");
    }
    // The scene holds 32 assets. Had the light of the 33rd been added, the centre would be black.
    EXPECT_FALSE(manager->addToScene(ref.get(), SCENE_ID_SCENE, true));
    EXPECT_THAT(centre(), isNear(red)) << "the refused asset's light was not added";

    // Begins after one frame has been drawn, so that what the first frame sets up isn't counted.
    // The clones are in transition to "slide", so animation is part of the measured work.
    support::AllocationCounter const allocations;
    for (int frame = 0; frame < 10; ++frame) {
        manager->update(0.05f);
        manager->render(&camera);
    }
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
}

TEST_F(Assets, LoadFromAnImageAssembledByHand) {
    constexpr uint32_t word = support::HandImage::word;
    // Indices into the list of blocks below, so both must keep the same order.
    enum { Node, Root, Data, Mesh, Finder, Slot, Entry, Link, Text };
    uint32_t const pointerId = typeIdOfName("cstl::Pointer") + 3 * typeIdOfName("char");
    support::HandImage image({{typeIdOfName("gfx::SceneNode"), 144 + 4 * word},
                              {0xf6994c49, 4 * word},
                              {0x3561b381, 4 * word},
                              {typeIdOfName("mesh::Mesh"), 11 * word + 32},
                              {typeIdOfName("gfx::tools::Finder") + 3 * pointerId + 17, 6 * word},
                              {pointerId, word},
                              {typeIdOfName("gfx::tools::FinderEntry"), word + 8},
                              {0x05603ca0, 3 * word},
                              {0, 8}});
    image.put(image[Text], "fire");
    // One text serves as the mesh's name, the finder's key and the emitter, and one node as the
    // mesh's root and the link's node. That is why the effect must be called "fire" and hang on
    // the mesh's root.
    image.link(image[Root], image[Mesh]);
    image.link(image[Root] + word, image[Data]);
    image.link(image[Mesh], image[Text]);
    image.link(image[Mesh] + word, image[Node]);
    image.link(image[Data] + 3 * word, image[Finder]);
    // The finder is two arrays of three words each: a count, a pointer to the elements and a
    // second count. Both arrays hold one element.
    for (auto const& [array, element] : {std::pair(image[Finder], Slot), {image[Finder] + 3 * word, Entry}}) {
        image.put(array, 1);
        image.link(array + word, image[element]);
        image.put(array + 2 * word, 1);
    }
    image.link(image[Slot], image[Link]);
    image.link(image[Entry], image[Text]);
    image.put(image[Entry] + word + 4, 1);
    image.link(image[Link], image[Node]);
    image.link(image[Link] + word, image[Text]);

    AssetRoot const* const root = image.load<AssetRoot>(image[Root]);
    ASSERT_NE(root, nullptr);
    root->data->createVfxLinks();
    ASSERT_EQ(effects.playing(), "0");
    EXPECT_EQ(effects.live.front().name, "fire");
    EXPECT_EQ(effects.live.front().node.getParent(), root->mesh->root);
    root->data->destroyVfxLinks();
    EXPECT_TRUE(effects.live.empty());
}

TEST_F(Assets, SurviveDamagedFiles) {
    // A refused load is a fair outcome. Whatever does load is cloned, added, played and animated,
    // because damage may show only in use. Both references end with the loop, before unload().
    auto const loadAndUse = [&] {
        if (!manager->load(path)) {
            return false;
        }
        Ref const ref(manager->getAsset(path));
        for (Ref const& used : {Ref(ref->clone()), Ref(manager->getAsset(path))}) {
            manager->addToScene(used.get(), SCENE_ID_SCENE, true);
            used->playAllVfx();
            used->tryAnimTransition("slide");
            manager->update(0.25f);
        }
        return manager->unload(path);
    };
    // Each attempt overwrites the same file and runs with a data manager of its own, so that it
    // reads the new bytes.
    auto const attempt = [&](std::vector<std::byte>& bytes) {
        data.write(path + 1, bytes);
        return data.withOwnDataManager(loadAndUse);
    };
    support::expectSurvivesDamage(support::sliderAsset(path, {.hasEffects = true, .hasLight = true}), attempt,
                                  {.maxTruncations = 200});
}

} // namespace
} // namespace asset
