/*
 * Tests the particle library from files on disk to vertices: emitters from source folders, from
 * the compiled file or loaded singly on demand, atlas descriptions, and resource files of a given
 * version. A typical test writes files, starts the manager by making a Running, asks it for
 * emitters and compares results and log messages. The manager stops when the Running goes out of
 * scope, so files and settings have to be in place before one is made. The last two tests feed
 * damaged bytes to the readers.
 */
#include "datacompile/ClassesTable.h"
#include "datamng/LoadFile.h"
#include "mem/CreatePool.h"
#include "ovs/Settings.h"
#include "part/AnimDirectionalParamsImporter.h"
#include "part/ext/Data.h"
#include "part/ext/Manager.h"
#include "sbf2/LoaderFast.h"
#include "tests/part/ParticleStage.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/memory/PoolBalance.h"
#include "tools/builder/gfx/TextureBuilder.h"
#include "tools/builder/sbf/SbfBuilder.h"

#include <filesystem>
#include <regex>

namespace part::test {
namespace {

using ext::Manager;
using Frame = AnimDirectionalParticleFrame;
using Running = crt::ComponentUse<Manager>;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

/// Gives every setting a value of its own, so that a mix-up between two of them shows.
EmitterDescription elaborate() {
    EmitterDescription emitter("fireA", "flame");
    // The values go in by position through the base class, so they must follow the order of its
    // members. The name and the texture given above stay as they are.
    static_cast<AnimDirectionalSettings&>(emitter) = {
        1,    1,     0.3f, 0.6f, 1.4f, 2.1f, 0.7f, 90, 40, 0xC0FF9030, 0.5f, 70, 0.8f, 1.2f,
        1.7f, 0.45f, 1.1f, 0.2f, 2.5f, 35,   80,   1,  0,  2,          3,    6,  1,    0.04f};
    emitter.emission = {{0, 0.5f}, {0.5f, 2}, {1, 1}};
    emitter.launchSpeed = {{0, 1}, {1, 3}};
    emitter.alpha = {{0, 1}, {1, 0}};
    emitter.red = {{0, 0.9f}, {1, 0.6f}};
    emitter.green = {{0, 0.8f}, {1, 0.2f}};
    emitter.blue = {{0, 0.1f}, {1, 0.7f}};
    emitter.scale = {{0, 0.5f}, {1, 2}};
    emitter.accel = {{0, -1}, {1, 4}};
    emitter.splinePeriod = 0.3f;
    emitter.isAdditive = true;
    emitter.zOffset = 0.25f;
    emitter.playType = TimeController::CycleWithReversePlaying;
    emitter.playFrom = 0.1f;
    emitter.playTo = 0.9f;
    return emitter;
}

class Library : public Screen {
protected:
    Library() {
        library.atlas.addFrame("dot", 4, [](float, float) { return gfx::Color{1, 1, 1, 1}; });
        // Two pictures under one name make an animation of two frames, which a test can recognise
        // by a frameCount of 2.
        library.atlas.addFrame("flame", 8, [](float x, float) { return gfx::Color{1, 1, 1, x}; });
        library.atlas.addFrame("flame", 8, [](float, float y) { return gfx::Color{1, 1, 1, -y}; });
        library.emitters = {elaborate(), {"smoke", "dot"}, {"fireB", "dot"}};
        camera.setPosition({0, 0, 10});
    }

    std::string folder() const { return data.path(""); }

    /// The folder of an emitter that no list names, with one edit to its setup file.
    void writeExtra(std::string const& pattern = "^$", std::string const& replacement = "") const {
        // The whole folder is written first, and then its setup file is replaced. The default
        // pattern matches only where there is no text, so it changes nothing in a setup file
        // without empty lines.
        EmitterDescription const emitter("extra", "dot");
        builder::writeEmitterSource(folder() + "/vfx", emitter);
        data.write("vfx/extra/AnimDirectionalParams.gsf",
                   std::regex_replace(emitter.setupText(), std::regex(pattern), replacement));
    }

    // Needs a running manager that already holds this emitter, as neither pointer is tested before
    // use.
    static AnimDirectionalParams const& paramsOf(char const* name) {
        return Manager::instance()->getData()->findEmitter(name)->params;
    }

    /// Starts the library, runs all its emitters for a moment, and gives what was drawn last.
    std::vector<ios::ParticleVertex> play(int frames) {
        Running running;
        // Each run starts the random numbers afresh, since two runs could not give equal vertices
        // otherwise.
        getRandGen() = {};
        running->createEmittersByPrefix("");
        for (int frame = 0; frame < frames; ++frame) {
            screen.nextFrame();
            running->update(0.05f);
        }
        running->render(&camera);
        auto const vertices = running->getParticlesManager()->renderer().lastVertices();
        return {vertices.begin(), vertices.end()};
    }

    crt::ComponentUse<ovss::Component> settings;
    builder::EmitterLibrary library;
};

TEST_F(Library, BothRoadsGiveTheSameVertices) {
    library.writeSource(folder());
    auto const fromSource = play(12);
    EXPECT_THAT(log.texts(ovs::MSG_WARNING),
                Contains("failed to load emitters .dvfx data; vfx will try to load emitters source data"));
    EXPECT_TRUE(log.contains(ovs::MSG_REPORT, "root path selected: /vfx"));

    // With the source folder gone, the second run can get its emitters only from the compiled
    // file, and it must do so without a single message.
    std::filesystem::remove_all(data.path("vfx"));
    library.writeCompiled(folder());
    log.clear();
    auto const compiled = play(12);
    EXPECT_THAT(log.texts(), IsEmpty());
    // A quad has four vertices, so this asks for more than 40 quads. Two empty results would be
    // equal as well and prove nothing.
    EXPECT_GT(compiled.size(), 4 * 40u);
    EXPECT_TRUE(compiled == fromSource);
}

TEST_F(Library, TheRootSettingMovesTheEmittersButNotTheAtlas) {
    library.writeSource(folder(), "/elsewhere");
    ovssCreateKeyString(nullptr, "vfxRootPath");
    ovssWriteString(nullptr, "vfxRootPath", "/elsewhere");
    Running running;
    ASSERT_EQ(running->getData()->emitters.size(), 3u);
    // The atlas holds two pictures for flame, so a count of 2 shows that it was still found in its
    // usual place.
    EXPECT_EQ(paramsOf("fireA").frameCount, 2u);
}

TEST_F(Library, KeepsItsPoolUntilItStops) {
    library.writeSource(folder());
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "emitters", 64 * 1024, mem::defaultPool(), false);
    support::PoolBalance const balance(pool);
    ext::Config::setConfiguration({pool});
    {
        Running running;
        size_t const blocksAtStart = balance.liveBlocks();
        // A change of configuration must not move a running library to another pool: the node of
        // the next system still comes from the first one.
        ext::Config::setConfiguration({});
        EXPECT_NE(running->createEmitter("smoke"), nullptr);
        EXPECT_EQ(balance.liveBlocks(), blocksAtStart + 1) << "the system's node";
    }
    // The inner scope has stopped the library, so every block must be back in the pool, and the
    // configured pool is the default again.
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
    EXPECT_EQ(ext::Config::getPool(), mem::defaultPool());
}

// A file that names a class which the table lacks is refused, even if it holds no such object.
TEST_F(Library, KnowsTheClassesOfMembersThatACompiledFileMayName) {
    rtti::TypeId const emitter = typeIdOfName("part::ext::EmitterData");
    rtti::TypeId const any = typeIdOfName("char");
    for (rtti::TypeId const id : {
             rtti::templateId("cstl::ExclusiveBidirectionalList::Item", emitter, emitter),
             rtti::templateId("cstl::ExclusiveBidirectionalList", any, any),
             rtti::templateId("datacompile::ArrayPooled", any),
             rtti::templateId("datacompile::ArrayDynamicBase", any),
             rtti::templateId("datamng::ExtPtr", any),
             rtti::templateId("datacompile::EmptyPointer", typeIdOfName("part::Renderer")),
             typeIdOfName("datamng::ExtPointerData"),
             typeIdOfName("part::ext::EmitterDataMap"),
             typeIdOfName("part::ext::Atlas"),
             typeIdOfName("part::AnimDirectionalParams"),
         }) {
        EXPECT_NE(datacompile::ClassesTable::findType(id), nullptr) << std::hex << id;
    }
}

TEST_F(Library, PrefixesMindCaseAndStopAtAFullManager) {
    library.writeCompiled(folder());
    Running running;
    // The empty prefix matches all three emitters, while fireAB matches none, because the name
    // must contain the whole prefix.
    for (auto const& [prefix, count] :
         {std::pair("fire", 2u), {"fireA", 1}, {"FIRE", 0}, {"fireAB", 0}, {"", 3}}) {
        EXPECT_EQ(running->createEmittersByPrefix(prefix)->size(), count) << prefix;
    }
    // Fills the manager up to one free place, so that of the two emitters beginning with fire one
    // is created and the other fails. The assertion also ends the loop if nothing more can be
    // created.
    while (running->getParticlesManager()->systems().size() < Manager::maxSystems - 1) {
        ASSERT_TRUE(running->createEmitter("smoke"));
    }
    EXPECT_EQ(running->createEmittersByPrefix("fire")->size(), 1u);
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "failed to create particle system"));
    EXPECT_FALSE(running->createEmitter("smoke"));
}

TEST_F(Library, LoadsFurtherEmittersOnDemandOnEitherRoadAndFreesThem) {
    writeExtra();
    // The source road comes first, because the compiled file stays in the folder once it is
    // written and would be used instead.
    for (bool const isCompiled : {false, true}) {
        isCompiled ? library.writeCompiled(folder()) : library.writeSource(folder());
        auto const session = [&] {
            Running running;
            log.clear();
            ParticleSystem* system = running->createEmitter("extra");
            EXPECT_TRUE(system && running->preloadEmitterParams("extra") && running->createEmitter("extra"));
            // Three requests load the parameters once, since the later ones find them in memory.
            EXPECT_EQ(log.count("loading emitter params: extra"), 1u);
            EXPECT_FALSE(running->createEmitter("Extra"));
            running->destroyEmitter(system);
            EXPECT_FALSE(system);
        };
        // The data manager remembers the names that it meets in the first.
        session();
        support::PoolBalance balance;
        session();
        log.clear();
        EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
    }
}

TEST_F(Library, ReadsAHandWrittenEmitterWithItsDefaultsAndAGridOfItsOwnTexture) {
    builder::TextureBuilder("sheet", builder::Texels::filled(256, 128, gfx::opaqueWhite)).writeTo(folder());
    writeExtra();
    // The first value of a name counts, so speed is 7 and not 1, while color is still found in the
    // second section. The replacements turn each word into a line such as Float gravity = 2, and
    // they need the space behind every word, the last one included. All the splines can name one
    // file because writeExtra has already written it.
    data.write(
        "vfx/extra/AnimDirectionalParams.gsf",
        R"(
        .Setup
        Float SPEED = 7 // any case, and the first one counts
        Int sDivisions = 4
        Int tDivisions = 2
        Float playFrom = -0.5
        Float playTo = 3
        Text startAnimationStateName = "cycleplaying"
        .End
        .Setup
        Float speed = 1
        RGB color = {1, 2, 3}
        )" +
            std::regex_replace("scaleMin scaleMax speedDisp intensity distNear distFar timeLife width height "
                               "timeLifeDisp spread spreadFrom gravity twistSpeed splinePeriod ",
                               std::regex("(\\w+) "), "Float $1 = 2\n") +
            std::regex_replace("color_a color_r color_g color_b scale accel ", std::regex("(\\w+) "),
                               "Text spl_tl_$1 = \"spl_tl_scale.spl\"\n") +
            ".End\n.Setup TEXTURE\nText texName = \"sheet\"\n.End\n");
    Running running;
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "/vfx/emitters.info; vfx will load emitter data on demand"));
    ASSERT_TRUE(running->preloadEmitterParams("extra")) << log.text();
    EXPECT_TRUE(
        log.contains(ovs::MSG_WARNING, "cannot find atlas information for texture: sheet, don't use atlas"));

    AnimDirectionalParams const& params = paramsOf("extra");
    // playFrom and playTo are brought from -0.5 and 3 into the range from 0 to 1. The text does
    // not name frameChangeRate and fixedTime, so they show their defaults, 1 and -1.
    EXPECT_THAT(
        (std::array{params.speed, params.playFrom, params.playTo, params.frameChangeRate, params.fixedTime}),
        ElementsAre(7, 0, 1, 1, -1));
    EXPECT_EQ(params.color, 0x010203u);
    EXPECT_EQ(params.playType, TimeController::CyclePlaying);
    EXPECT_FALSE(params.spl_gl_intensity);
    ASSERT_EQ(params.frameCount, 8u);
    // A sheet of 256 by 128 texels in 4 by 2 parts has cells of 64 by 64. Since 5 = 1 * 4 + 1,
    // frame 5 lies in row 1 and column 1, which begin at 64 and 64.
    EXPECT_EQ(params.frames[5], (Frame{64, 64, 64, 64, 0, 0, 0, 0}));
}

TEST_F(Library, SaysWhatIsWrongWithAnEmitter) {
    struct Case {
        char const *pattern, *replacement, *message;
        bool loads = false;
    };
    // [^] matches line breaks too, so $1 carries over everything between the division and the
    // texture name. The atlas has no sheet, which is why the divisions matter there. 65536 * 65536
    // is 2 to the power of 32 and would wrap to 0 in 32 bits; the added tDivisions stands before
    // the file's own and therefore counts. The cases marked true leave a message but still load.
    Case const cases[] = {
        {"ARGB color", "ARGB colour", "Section in \"/vfx/extra\" is missing obligatory parameter: color"},
        {"Float gravity", "Double gravity", "failed to read gsf file"},
        {"^", ".Header\nInclude \"missing.gsf\"\n.End\n", "failed to attach setup to exporter item"},
        {"Text spl_tl_scale", "Text other", "failed to get variable: spl_tl_scale"},
        {"spl_tl_accel.spl", "missing.spl", "Can't create vector spline"},
        {"spl_tl_accel.spl", "AnimDirectionalParams.gsf", "failed to load spline from file: /vfx/extra/Anim"},
        {"Setup texture", "Setup other", "cannot find 'texture' section"},
        {"texName = .*", "texName", "cannot find 'texName' in 'texture' section"},
        {"\"dot\"", "\"missing\"", "cannot load texture: Textures/missing.tex"},
        {"Divisions = 1([^]*)\"dot\"", "Divisions = -1$1\"sheet\"", "impossible texture divisions"},
        {"Divisions = 1([^]*)\"dot\"", "Divisions = 65536\nInt tDivisions = 65536$1\"sheet\"",
         "impossible texture"},
        {"Divisions = 1([^]*)\"dot\"", "Divisions = 0$1\"sheet\"", "don't use atlas", true},
        {"spl_gl_speed.spl", "missing.spl", "cannot find file: /vfx/extra/missing.spl", true},
        {"CyclePlaying", "Loop", "Incorrect play type 'Loop', defaulting to Playing", true},
    };
    library.emitters.clear();
    library.writeCompiled(folder());
    builder::TextureBuilder("sheet", builder::Texels::filled(4, 4, gfx::opaqueWhite)).writeTo(folder());
    for (Case const& test : cases) {
        writeExtra(test.pattern, test.replacement);
        log.clear();
        // The temporary Running starts and stops a manager for each case, so parameters that an
        // earlier case loaded cannot be found again.
        EXPECT_EQ(Running()->preloadEmitterParams("extra"), test.loads) << test.message;
        EXPECT_TRUE(log.contains(test.message)) << log.text();
        EXPECT_EQ(log.contains(ovs::MSG_ERROR, "failed to load emitter params: extra"), !test.loads);
    }
}

TEST_F(Library, ReadsAtlasDescriptionsAndRefusesBrokenOnes) {
    auto const init = [&](ext::Atlas& atlas, std::string const& text) {
        data.write("atlas.info", text);
        return atlas.init("unloaded", "/atlas.info", false);
    };
    ext::Atlas atlas;
    // The name of an entry is what stands between its folder and its last extension. A ninth
    // number and an empty line are passed over, missing numbers become 0, and of two entries with
    // the same name the first is found.
    ASSERT_TRUE(init(atlas, "// pictures\nc:/fx/smoke.v2.png 2 ignored\n1 2 3 4 5 6 7 8 9\n\n1 2 3\n"
                            "smoke.v2.tga 1\n0 0 0 0 0 0 0 0\n"));
    EXPECT_THAT(atlas.find("SMOKE.v2"),
                ElementsAre(Frame{1, 2, 3, 4, 5, 6, 7, 8}, Frame{1, 2, 3, 0, 0, 0, 0, 0}));
    EXPECT_THAT(atlas.find("smoke"), IsEmpty());
    EXPECT_TRUE(init(atlas, ""));

    // A count of 0 or -1, a missing row, a hyphen in the name and a line without a count are each
    // refused. The good entry in front of them must not remain either.
    for (char const* broken :
         {"a.png 0\n", "a.png -1\n", "a.png 2\n1 1 1 1 0 0 0 0\n", "a-b.png 1\n1\n", "-\n"}) {
        log.clear();
        EXPECT_FALSE(init(atlas, std::string("good.png 1\n1 1 1 1 0 0 0 0\n") + broken)) << broken;
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "atlas parsing error: calculate requirements failed"));
        EXPECT_THAT(atlas.find("good"), IsEmpty());
    }
}

TEST_F(Library, ImportsParametersOfTheRightVersionFromResourceFiles) {
    AnimDirectionalParamsImporter importer;
    builder::Image image;
    builder::fillParams(image, image.add<AnimDirectionalParams>(), elaborate());
    // Both files hold the same content, but only version 23 gives an object, while 22 gives an
    // error and none.
    for (uint32_t const version : {23, 22}) {
        builder::SbfBuilder bundle("/fire.sbf");
        bundle.addEntry({.typeName = "AnimDirectionalParams", .version = version}, image);
        bundle.writeTo(folder());
        sbf2::SBF_LOADER_FAST loader;
        loader.LoadPrimarySBF("/fire.sbf");
        while (sbf2::isUnderWay(loader.ProcessYield(1))) {
        }
        // An entry's handle is its place in the file.
        std::vector<float> accelerations;
        // Handles without an object give null, so trying them in turn finds the entry without
        // knowing its handle. The expected -1 is the first accel key of elaborate.
        for (sbf2::EntryHandle entry = 0; entry < 1024; ++entry) {
            if (auto const* const params =
                    static_cast<AnimDirectionalParams*>(loader.GetEntryObject(entry))) {
                accelerations.push_back(params->vectorSpline->entries[0].accel);
            }
        }
        EXPECT_EQ(accelerations, version == 23 ? std::vector{-1.0f} : std::vector<float>());
        EXPECT_EQ(log.contains(ovs::MSG_ERROR, "Wrong AnimDirectionalParams version"), version != 23);
    }
}

TEST_F(Library, SurvivesADamagedCompiledFile) {
    library.emitters.resize(1, elaborate());
    library.writeCompiled(folder());
    ParticlesManager particles(16, 64);
    auto const attempt = [&](std::vector<std::byte>& bytes) {
        data.write("vfx/emitters.dvfx", bytes);
        auto const file = datamng::loadFile<ext::Data>(Manager::compiledFile);
        // Refusing the file is a proper outcome. One that loads must also bear being used: its
        // atlas is searched, its emitters are walked by prefix, and each is run for a frame and
        // destroyed.
        if (file.isNull()) {
            return false;
        }
        file->atlas.find("none");
        for (auto* emitter = file->findNextByPrefix("f"); emitter;
             emitter = file->findNextByPrefix("f", emitter)) {
            ParticleSystem* const system = particles.createSystem(64, emitter->params, nullptr, nullptr, 1);
            screen.device().present();
            // An update outside a begun frame creates no particles, and collectQuads would then
            // have nothing to visit.
            particles.beginFrame();
            particles.update(0.3f, 1);
            particles.collectQuads(camera, 1);
            particles.destroySystem(system);
        }
        return true;
    };
    // The data manager remembers each damaged name, which the search for leaks would count.
    support::expectSurvivesDamage(library.compiledFile(), attempt,
                                  {.maxTruncations = 100, .expectsNoLeaks = false});
}

TEST_F(Library, SurvivesADamagedSetupFile) {
    library.emitters.clear();
    library.writeCompiled(folder());
    writeExtra();
    std::string const text = EmitterDescription("extra", "dot").setupText();
    auto const attempt = [&](std::vector<std::byte>& bytes) {
        data.write("vfx/extra/AnimDirectionalParams.gsf", bytes);
        // Each attempt reads into a fresh Data without the manager, so nothing that one damaged
        // file leaves in it can reach the next.
        ext::Data source;
        source.loadSource("/vfx", false, Manager::atlasName, "/atlas.info", false);
        return source.loadEmitter("extra") != nullptr;
    };
    data.write("atlas.info", library.atlas.description());
    support::expectSurvivesDamage(std::as_bytes(std::span(text)), attempt,
                                  {.maxTruncations = 60, .mutations = 200, .expectsNoLeaks = false});
}

} // namespace
} // namespace part::test
