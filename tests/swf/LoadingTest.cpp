/*
 * Loads movies and fonts from good, broken and hand-assembled files, and checks which are accepted
 * and what stays loaded. Requests are queued and advance a step with each processLoadRequests,
 * while loadFlash and a FlashRef load at once; the tests mix both at different stages. Further
 * tests damage a built sample, either in one chosen field or at random, and expect a refusal with
 * an error or harmless playback. Most tests write their file first, load it through the flash
 * manager and then look at its entries, the log or the picture.
 */
#include "datamng/DataMng.h"
#include "font3/DrawText.h"
#include "font3/Font.h"
#include "fs/FindFile.h"
#include "fs/System.h"
#include "swf/Movie.h"
#include "swf/ReplaceableCharacter.h"
#include "swf/Sound.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/HandImage.h"
#include "tests/support/files/MemoryDrive.h"
#include "tests/swf/StageTest.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/gfx/TextureBuilder.h"

#include <thread>

namespace {

using builder::MovieBuilder;

/// Something of every kind.
struct Sample : MovieBuilder {
    // The base class has to be complete first, since the shape, the label and the icon are all
    // made by its methods. The root's placements are in the order icon, label, sound, on which the
    // damage cases further down rely.
    explicit Sample(std::string name, std::string texture = "red")
        : MovieBuilder(std::move(name), 200, 100),
          shape(rectangle({0, 0, 50, 50}, {.name = "box", .texture = std::move(texture)})) {
        icon.label(1, "end").place(shape).tween(1, {.x = 5});
        root().place(icon);
        root().place(label, {.x = 60, .glow = {0.5f, 0, 0, 0}});
        root().place(image().add<swf::Sound>());
    }

    // References into the builder's own objects, through which a test can change fields before the
    // file is written.
    swf::Shape& shape;
    swf::Text& label = text("label", "a\tb", {.font = "Blocks", .tabStops = {3}});
    builder::Clip& icon = replaceableClip("icon", 2);
};

void writeRedTexture(support::DataFolder const& data) {
    builder::TextureBuilder("red", builder::Texels::filled(2, 2, 0xFFFF0000)).writeTo(data.path());
}

/// Without a log capture, whose lines would count as leaks.
class DamagedFiles : public testing::Test, protected support::MovieStage {
protected:
    DamagedFiles() : MovieStage(64, 64) {
        writeRedTexture(data);
        support::blockFont().writeTo(data.path());
    }

    /// Whether `use` succeeds with a data manager of its own, whose file table would otherwise keep every
    /// name.
    bool inFreshSession(std::function<bool()> const& use) const {
        datamng::term();
        datamng::init("", 50, 8192);
        bool const result = use();
        // Unloaded while the manager that loaded the data is still there.
        movies->unloadAll();
        datamng::term();
        return result;
    }
};

class MovieLoading : public StageTest {
protected:
    MovieLoading() { writeRedTexture(data); }

    // Turns until the queue is empty, so it returns only if each request ends, be it in success or
    // in failure.
    void finishRequests() const {
        while (movies->hasMoreRequests()) {
            movies->processLoadRequests();
        }
    }
};

TEST_F(MovieLoading, KeepsOneEntryForEachFileAndItsDataForEachInstance) {
    Sample("ui/Menu").writeTo(data.path());
    movies->addLoadRequest("ui/Menu");
    // The same file: neither case nor the kind of slash makes a difference, so this adds no second
    // entry.
    movies->addLoadRequest("UI\\menu");
    EXPECT_TRUE(movies->hasMoreRequests());
    EXPECT_FALSE(movies->isLoaded("ui/Menu"));
    finishRequests();
    // A weak pointer, which does not keep the data alive and so can show at the end when it is
    // freed.
    cstl::WeakPtr<swf::FlashInstanceCreationData> const loaded = movies->getDataByName("UI\\menu");
    ASSERT_TRUE(loaded);
    EXPECT_EQ(movies->loadFlash("ui/menu"), loaded.get());
    EXPECT_EQ(movies->getLoadedFiles().size(), 1u);

    swf::FlashRef ref("ui/Menu");
    EXPECT_EQ(loaded->instanceCount, 1u);
    // Removes the entry, but the data lives on with its instance, which is still drawn.
    movies->unloadFlash("ui/menu");
    EXPECT_FALSE(movies->isLoaded("ui/Menu"));
    EXPECT_THAT(draw().at(10, 20), is(red));
    movies->addLoadRequest("ui/Menu");
    // The data was still alive, so the request is fulfilled on the spot without a new load.
    EXPECT_TRUE(movies->isLoaded("ui/Menu") && !movies->hasMoreRequests());
    movies->unloadAll();
    ref.destroyInstance();
    // With both the entry and the last instance gone, nothing holds the data any longer.
    EXPECT_FALSE(loaded);
}

TEST_F(MovieLoading, UnloadingCallsOffARequestAtAnyStage) {
    Sample("menu").writeTo(data.path());
    Sample("sound").writeTo(data.path());
    bool wasPending = true;
    // Each round lets the loader get one step further before the unload, until a round finds
    // nothing pending. That last round covers the unload of a finished movie. The limit of 40 ends
    // the loop in any case.
    for (int steps = 0; wasPending; ++steps) {
        movies->addLoadRequest("menu");
        movies->addLoadRequest("sound");
        for (int step = 0; step < steps; ++step) {
            movies->processLoadRequests();
            // Gives other threads a chance to run between two steps.
            std::this_thread::yield();
        }
        wasPending = movies->hasMoreRequests() && steps < 40;
        // Calls off only this request; the one for "sound" beside it has to finish.
        movies->unloadFlash("Menu");
        finishRequests();
        EXPECT_FALSE(movies->isLoaded("menu")) << steps;
        EXPECT_TRUE(movies->isLoaded("sound")) << steps;
        movies->unloadAll();
    }
    // A request that was called off must not stand in the way of a later one.
    movies->addLoadRequest("menu");
    finishRequests();
    EXPECT_TRUE(movies->isLoaded("menu"));
    EXPECT_THAT(log.texts(ovs::MSG_ERROR), testing::IsEmpty());
}

TEST_F(MovieLoading, ABlockingLoadFinishesARequestAtAnyStage) {
    Sample("menu").writeTo(data.path());
    bool wasPending = true;
    // Proceeds as in the test above, one more step each round, but lets a FlashRef demand the
    // movie while its request may still be under way.
    for (int steps = 0; wasPending; ++steps) {
        movies->addLoadRequest("menu");
        for (int step = 0; step < steps; ++step) {
            movies->processLoadRequests();
            std::this_thread::yield();
        }
        wasPending = movies->hasMoreRequests() && steps < 40;
        swf::FlashRef const ref("menu");
        EXPECT_THAT(draw().at(10, 20), is(red)) << steps;
        finishRequests();
        // The request and the blocking load have to end up in one common entry.
        EXPECT_EQ(movies->getLoadedFiles().size(), 1u);
        movies->unloadAll();
    }
    EXPECT_THAT(log.texts(ovs::MSG_ERROR), testing::IsEmpty());
}

TEST_F(MovieLoading, FailsWithoutAnEntryForWhatCannotBeLoaded) {
    Sample("untextured", "missing").writeTo(data.path());
    data.write("dswf/font.dswf", support::blockFont().file());
    Sample("sound").writeTo(data.path());
    // In turn a file that does not exist, a movie whose texture is missing, and a font stored
    // under a movie's name.
    for (std::string const name : {"missing", "untextured", "font"}) {
        movies->addLoadRequest(name.c_str());
        // Queued behind the failing request, to show that the failure does not hold up the queue.
        movies->addLoadRequest("sound");
        finishRequests();
        EXPECT_EQ(
            log.count("Failed to load dswf dswf/" + name + ".dswf: AsyncFileLoader returned StatusError"),
            1u);
        EXPECT_FALSE(swf::FlashRef(name.c_str()).getFlashInstance());
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "flash data not found: " + name));
    }
    EXPECT_FALSE(movies->loadFlash(nullptr) || movies->loadFlash("") ||
                 movies->loadFlash(std::string(250, 'a').c_str()));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "movie name is too long"));
    // Only "sound" is left; none of the failed names takes up an entry.
    EXPECT_EQ(movies->getLoadedFiles().size(), 1u);
}

TEST_F(MovieLoading, RefusesMoviesThatWouldHarmThePlayer) {
    using Data = swf::FlashInstanceCreationData;
    // The root's first placement, which is the icon's.
    auto const placed = [](Data& stored) -> swf::RenderChar& { return *stored.root->frames->first; };
    // Each case breaks one thing in a finished sample and names the words expected in the error.
    // The offset 0xFFFFFFF8 is so near the 32-bit limit that adding a state's size can wrap round
    // to a small number. For the misaligned one, a block of S bytes grows to S + 99 and the label
    // goes to S + 50: behind the other states and still inside the block, so that only the
    // alignment is wrong. The last three cases build cycles, which a plain walk would follow
    // without end.
    std::pair<char const*, std::function<void(Sample&, Data&)>> const cases[] = {
        {"outside the state block", [](Sample&, Data& stored) { stored.stateSize -= 4; }},
        {"outside the state block", [](Sample& sample, Data&) { sample.shape.stateOffset = 0xFFFFFFF8; }},
        {"state is too large", [](Sample&, Data& stored) { stored.stateSize = 0xF0000000; }},
        {"states overlap", [](Sample& sample, Data&) { sample.label.stateOffset = sample.shape.stateOffset; }},
        {"misaligned", [](Sample& sample, Data& stored) { sample.label.stateOffset = (stored.stateSize += 99) - 49; }},
        {"no frames", [](Sample& sample, Data&) { sample.icon.movie().frameCount = 0; }},
        {"root has no controller", [](Sample& sample, Data& stored) { sample.image().link(stored.root, nullptr); }},
        {"character is missing", [&](Sample& sample, Data& stored) { sample.image().link(placed(stored).character, nullptr); }},
        {"no colour transform", [&](Sample& sample, Data& stored) { sample.image().link(placed(stored).colorTransform, nullptr); }},
        {"too many placements", [&](Sample& sample, Data& stored) { sample.image().link(placed(stored).next->next, placed(stored)); }},
        {"contains itself", [](Sample& sample, Data& stored) { sample.image().link(sample.icon.movie().frames[1].first->character, stored.root); }},
        {"contains itself", [](Sample& sample, Data& stored) { sample.image().link(stored.replaceables.front()->target, stored.replaceables.front().get()); }},
    };
    for (auto const& [problem, damage] : cases) {
        log.clear();
        Sample sample("bad");
        // The damage needs the finished data, since finishing is what fills in the stored fields.
        damage(sample, sample.finish());
        sample.writeTo(data.path());
        EXPECT_FALSE(movies->loadFlash("bad"));
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, problem)) << problem << '\n' << log.text();
    }
}

TEST_F(MovieLoading, RefusesSmallFilesThatWouldTakeUnboundedWork) {
    // Every level doubles the placements, and what the innermost frame holds.
    for (auto const& [levels, triangles, letters] : {std::tuple{40, 0, 0}, {12, 100, 0}, {12, 0, 100}}) {
        MovieBuilder bomb("bomb", 1, 1);
        builder::Clip* outer = &bomb.root();
        for (int level = 0; level < levels; ++level) {
            builder::Clip& inner = bomb.clip("c");
            outer->place(inner);
            outer->place(inner);
            outer = &inner;
        }
        outer->place(bomb.triangles(std::vector<MovieBuilder::Corner>(3 * triangles)));
        outer->place(bomb.text("", std::string(letters, 'a')));
        EXPECT_FALSE(show(bomb)->getFlashInstance()) << triangles << ' ' << letters;
    }
    EXPECT_EQ(log.count("a frame has too many placements, triangles or letters"), 3u) << log.text();

    // All frames share one list.
    constexpr uint32_t count = 2500;
    MovieBuilder shared("shared", 1, 1, count);
    for (uint32_t index = 0; index < count; ++index) {
        // Kept to frame 0, so the builder writes a single list; the links below then lead the
        // other frames to it.
        shared.root().place(shared.rectangle({})).onlyIn(0);
    }
    std::span<swf::Frame> const frames(shared.finish().root->frames, count);
    for (swf::Frame& frame : frames.subspan(1)) {
        shared.image().link(frame.first, *frames[0].first);
    }
    EXPECT_FALSE(show(shared)->getFlashInstance());
    EXPECT_TRUE(log.contains("its frames have too many placements")) << log.text();
}

TEST_F(DamagedFiles, MoviesAreRefusedOrHarmless) {
    Sample sample("menu");
    // Turns on the fitting of triangles, so that the damaged numbers pass through that calculation
    // too.
    sample.shape.shapes->texture->fit = 1;
    // Does with an accepted movie what a game would: play, replace a texture, update, render and
    // pick. The result says whether it was accepted; either answer will do as long as nothing
    // breaks.
    auto const play = [&] {
        swf::FlashRef const ref("menu");
        if (swf::FlashInstance* const instance = ref.getFlashInstance()) {
            instance->subMoviePlayChildrenRandomly("", 0, -1, true, nullptr);
            instance->replaceByTexture("icon", "Textures/red.tex");
            movies->update(1);
            movies->render(0, 100, true);
            movies->pick(10, 20);
        }
        return ref.getFlashInstance() != nullptr;
    };
    support::expectSurvivesDamage(sample.file(),
                                  [&](auto& bytes) {
                                      data.write("dswf/menu.dswf", bytes);
                                      return inFreshSession(play);
                                  },
                                  {.maxTruncations = 50, .mutations = 1000});
}

TEST_F(DamagedFiles, FontsAreRefusedOrHarmless) {
    builder::FontBuilder font = support::blockFont();
    // Adds a glyph with entries for b and a. The text drawn below contains "da" and "db", so both
    // are used.
    font.add({'d', 5, 5, 5, {}, {{'b', 1}, {'a', 2}}});
    auto const use = [&] {
        if (!bitmapFonts->loadFontDataFromFile("Blocks")) {
            return false;
        }
        font3::BaseFont* const loaded = fonts->createFont("Blocks");
        font3::drawText(loaded, "abc dadb?", 0, 50, gfx::opaqueWhite);
        // Draws what was queued while the font still exists; it is destroyed right after.
        hud->flush();
        fonts->destroyFont(loaded);
        bitmapFonts->unloadFontData("Blocks");
        return true;
    };

    // Most of the file is the lookup table. Only its start is kept for the damage, so that the rest gets
    // enough.
    builder::Bytes const file = font.file();
    // Finds the long run of 0xFF bytes that fills the unused part of the table. What lies before
    // it, with the entries in use, is what gets damaged.
    auto const table = std::ranges::search_n(file, 100000, std::byte{0xFF}).begin();
    builder::Bytes head(file.begin(), table);
    support::expectSurvivesDamage(head,
                                  [&](auto bytes) {
                                      // Puts the untouched rest back, so that the file keeps its
                                      // layout. The bytes are taken by value because they are
                                      // extended here.
                                      bytes.insert(bytes.end(), table, file.end());
                                      data.write("fonts/Blocks.fnt", bytes);
                                      return inFreshSession(use);
                                  },
                                  {.maxTruncations = 30, .mutations = 300});
}

struct HandMadeImage : support::HandBytes {
    using HandBytes::HandBytes;

    // Wraps the bytes in a data file as a single section and records at which offset the root
    // object lies.
    void writeTo(support::DataFolder const& folder, std::string const& name, uint32_t root) const {
        builder::DataFile file;
        builder::DataFile::Section& section = file.addPlain(name, bytes);
        section.postLoaderId = 0x44434D50;
        section.contents.rootOffset = root;
        folder.write(name, file.write());
    }
};

TEST_F(MovieLoading, TakesAMovieAndAFontAssembledByHand) {
    if (!cstl::hasBindingLayout) {
        GTEST_SKIP() << "the images are 32-bit ones";
    }
    {
        // The offsets add up: the header takes 4 + 3 * 8 = 28 bytes, the font data 60 and the
        // glyph 52, which leads to 88 and 140. The lookup table has two bytes for each of 65536
        // characters.
        enum : uint32_t { root = 28, glyph = 88, name = 140, lookup = 144, end = lookup + 131072 };
        HandMadeImage font(end);
        font.put(0, 3 << 8 | 2, typeIdOfName("font3::FontData"), 60, typeIdOfName("font3::Glyph"), 52, 0,
                 end - name);
        font.put(root, 2, 0, 1);
        font.link(root + 4, name);
        font.link(root + 12, glyph);
        font.link(root + 16, lookup);
        font.put(root + 52, 3);
        font.put(glyph + 24, 8, int{'F'}, 2, 9, 1, 11);
        font.put(name, int{'F'});
        font.writeTo(data, "fonts/F.fnt", root);
    }
    // Each offset is the one before plus that object's size. The header has a word with the count
    // and 12 pairs of type and size, so the root starts at 4 + 12 * 8 = 100, the controller at 100
    // + 88 = 188, and so on. A changed size moves all that follows.
    enum : uint32_t {
        root = 100,
        controller = 188,
        movie = 204,
        frame = 232,
        placed = 240,
        shape = 272,
        list = 292,
        vertices = 308,
        text = 356,
        matrix = 396,
        colors = 420,
        names = 436,
        end = 444
    };
    HandMadeImage image(end);
    image.put(0, 12 << 8 | 2, typeIdOfName("swf::FlashInstanceCreationData"), 88,
              typeIdOfName("swf::MovieControllerData"), 16, typeIdOfName("swf::Movie"), 28,
              typeIdOfName("swf::Frame"), 8, typeIdOfName("swf::RenderChar"), 32, typeIdOfName("swf::Shape"),
              20, typeIdOfName("swf::Shape::SimpleShape"), 16, typeIdOfName("swf::Shape::Vertex"), 48,
              typeIdOfName("swf::Text"), 40, typeIdOfName("swf::Matrix"), 24,
              typeIdOfName("swf::ColorTransform"), 16, 0, end - names);
    image.put(root + 16, 0.f, 200.f, 0.f, 100.f, blue, 88, 0, 0, 1);
    image.put(movie + 8, 0.1f, 0, 1);
    image.put(shape + 12, 1, 32);
    image.put(list + 4, white, 1);
    // A triangle with legs of 40 pixels, given as x, y, u and v for each corner.
    image.put(vertices, 0.f, 0.f, 0.f, 0.f, 40.f, 0.f, 0.f, 0.f, 0.f, 40.f);
    image.put(text + 12, 1.f, 40, green, 0, 2);
    image.put(matrix, 1.f, 0.f, 0.f, 1.f, 100.f, 50.f);
    // Two 16-bit numbers to a word, the lower half first, with 256 standing for 1. This makes a
    // tint of red 1, green 0, blue 0 and a glow of half green.
    image.put(colors, 0 << 16 | 256, 256 << 16 | 0, 128 << 16 | 0, 0);
    // "F" at the start and "FF" four bytes later. The shape's name and the font's name share the
    // first one; the second is the text's content.
    image.put(names, int{'F'}, 'F' << 8 | 'F');
    // Pairs of the place that holds a pointer and the offset it points to. Both placements use the
    // same colours, and only the text's placement has a matrix.
    std::pair<uint32_t, uint32_t> const links[] = {
        {root + 12, movie},   {root + 40, controller}, {root + 44, controller}, {controller + 12, movie},
        {movie + 20, frame},  {frame + 4, placed},     {placed, placed + 16},   {placed + 8, colors},
        {placed + 12, shape}, {placed + 20, matrix},   {placed + 24, colors},   {placed + 28, text},
        {shape + 4, names},   {shape + 8, list},       {list + 12, vertices},   {text + 4, names + 4},
        {text + 32, names}};
    for (auto const& [slot, target] : links) {
        image.link(slot, target);
    }
    image.writeTo(data, "dswf/hand.dswf", root);

    ASSERT_TRUE(bitmapFonts->loadFontDataFromFile("F")) << log.text();
    swf::FlashRef const ref("hand");
    ASSERT_TRUE(ref.getFlashInstance()) << log.text();
    support::Picture const picture = draw();
    // White times the tint is red, and the glow adds 0x80 of green.
    EXPECT_THAT(picture.at(10, 10), is(0xFFFF8000));
    // 30 + 30 is more than the leg of 40, so this point is outside the triangle and shows the
    // background.
    EXPECT_THAT(picture.at(30, 30), is(blue));
    // The tint removes the text's own green, and what is seen comes from the glow alone.
    EXPECT_EQ(edgesOf(0xFF008000, picture), (Edges{100, 50, 117, 60}));
    EXPECT_EQ(pick(10, 10), "F");
}

TEST(MovieImages, MayListTypesThatOccurOnlyAsParts) {
    uint32_t const typeIds[] = {0x448ECEA4,
                                0x93C42785,
                                0xB2D9F8D5,
                                0x9C4C85AD,
                                typeIdOfName("gfx::Shader"),
                                typeIdOfName("gfx::Shader::ParamInfo")};
    for (uint32_t const typeId : typeIds) {
        datacompile::TypeRecord const* const type = datacompile::ClassesTable::findType(typeId);
        ASSERT_TRUE(type) << std::hex << typeId;
        // Lists the type and one plain byte, and then asks only for the byte. The load succeeds
        // only if the type's mere presence in the list is accepted.
        support::HandImage image({{typeId, type->size}, {0, 1}});
        EXPECT_TRUE(image.load<char const>(image[1])) << std::hex << typeId;
    }
}

TEST(MovieLoadingByMask, LoadsWhatADriveLists) {
    struct ListingDrive : support::MemoryDrive {
        // Answers this one pattern and no other. The caller gets a new listing that already stands
        // on its first name, so Next is needed only for the second.
        fs::FIND_FILE* FindFile(char const* pattern) override {
            struct Listing : fs::FIND_FILE {
                char const* GetName() override { return names[index]; }
                bool Next() override { return ++index < names.size(); }

                std::array<char const*, 2> names = {"menu1.dswf", "menu2.dswf"};
                size_t index = 0;
            };
            return pattern == std::string_view("dswf/menu*.dswf") ? new Listing : nullptr;
        }
    };
    support::ExpandingFileSystem const fileSystem;
    fs::System::AddDrive<ListingDrive>();
    support::DataFolder const data;
    cstl::ScopedSingleton<swf::FlashManager> const movies;
    MovieBuilder("menu1", 1, 1).writeTo(data.path());
    MovieBuilder("menu2", 1, 1).writeTo(data.path());

    movies->loadAllFlash();
    // The pattern for all movies is not the one that the drive lists, so nothing is found or
    // loaded.
    EXPECT_TRUE(movies->getLoadedFiles().empty());
    // The mask is completed with the movies' folder and extension, which gives the pattern the
    // drive knows.
    movies->loadFlashByMask("menu*");
    EXPECT_TRUE(movies->isLoaded("menu1") && movies->isLoaded("menu2"));
}

} // namespace
