/*
 * Loads SBF files that are right, wrong in one word, damaged in many places or built to grow
 * without bounds, and checks the result, the importers' calls and the log. The first tests work on
 * bytes written out by hand, so they do not depend on the builder; the later ones let the builder
 * make a file, then change it or give it content that has to be refused. The fixture writes the
 * file and steps the loader until it stops.
 */
#include "coll/ext/imp/ShapeImporter.h"
#include "cstl/ByteWriter.h"
#include "sbf2/Format.h"
#include "sbf2/Header.h"
#include "tests/sbf2/LoaderFixture.h"
#include "tests/support/damage/Damage.h"
#include "tools/builder/coll/CollisionShapes.h"

namespace sbf2 {
namespace {

using coll::ext::imp::ShapeImporter;

/// Assembled by hand. The comments give each row's first word index.
// clang-format off
std::vector<uint32_t> const handMadeFile = {
    0x30050010, 124, 0x10040011,          //  0 file chunk, version
    0x50030012, 6, 0x455a4954, 0x4e,      //  3 target "TIZEN"
    0x50030011, 99, 0x00636261,           //  7 a string "abc", whose size is not used
    0x12345678, 0,                        // 10 an unknown chunk
    0xa0010015, 32, 1,                    // 12 file table
    168, 0, 0, 0, 1, 164, 0,              // 15 name "", id 0, one entry, its index list
    0xa0010016, 36, 2,                    // 22 import table
    132, 0, 0, 168,                       // 25 the primary entry
    148, 0, 0, 172,                       // 29 a note
    0, 0, 0, 0,                           // 33 header of the primary entry
    180, 0, 2 << 3 | 3, 0,                // 37 header of the note: two bytes, loaded with the file
    1,                                    // 41 index list
    0,                                    // 42 ""
    0x65746f4e, 0,                        // 43 "Note"
    0x6968};                              // 45 "hi"
// clang-format on

TEST_F(SbfLoader, ReadsAFileAssembledByHand) {
    support::LogCapture log(ovs::MSG_WARNING);
    // Offsets in the file count bytes, so 168 means word 42. The file chunk's size of 124 covers
    // words 2 to 32; headers, names and content come after it.
    EXPECT_EQ(loadImage(std::as_bytes(std::span(handMadeFile))), SBF_RC_SUCCESS);
    EXPECT_EQ(notes.takeCalls(), "+hi=hi");
    // A handle is the byte offset of the import entry, here word 29.
    EXPECT_EQ(notes.lastEntry, 29 * 4u);
    // This is 0x12345678 in decimal: a chunk of unknown id is skipped with a warning.
    EXPECT_THAT(log.texts(), testing::ElementsAre("Wrong chunk ID: 305419896"));
}

TEST(SbfHeader, HoldsStringsThatEndWithTheirTerminatorWhateverTheirSize) {
    support::LogCapture const log(ovs::MSG_WARNING);
    std::vector<std::byte> file;
    cstl::ByteWriter writer(file);
    writer.write(0x30050010u).write(0u).write(0x10040011u);
    std::string const longest(62, 'x');
    for (auto const& [id, text] : {std::pair(0x50030011u, longest),
                                   {0x50030013u, "dropped"},
                                   {0x50030014u, "info"},
                                   {0x50020018u, "second"}}) {
        // The size 99 is wrong on purpose: a string ends at its zero byte.
        writer.write(id).write(99u).writeCString(text);
    }
    // The file's size at byte 4 leaves out the first 8 bytes, which are the chunk's id and the
    // size itself.
    writer.patch(4, static_cast<uint32_t>(file.size() - 8));
    std::optional<Header> const header = Header::read(file);
    ASSERT_TRUE(header);
    EXPECT_EQ(header->firstString, longest);
    EXPECT_EQ(header->info, "info");
    EXPECT_EQ(header->secondString, "second");
    EXPECT_EQ(log.text(), "");
}

// Each case changes one word of the file that loads well. Word 7 becomes the id of a file number,
// so "abc" is read as 0x636261 = 6513249. In word 11, adding the chunk's 8 leading bytes to
// 0xfffffff8 wraps to 0 in 32 bits. Content of 2 bytes at 183 ends at 185, one past the file's 184
// bytes, and at 0xffffffff its end wraps around to 1.
TEST_F(SbfLoader, SaysWhatIsWrongWithAFile) {
    struct {
        size_t word;
        uint32_t value;
        char const* message;
    } const cases[] = {
        {0, 0x30050011, "Wrong SBF file format: wrong signature"},
        {2, 0x10040010, "Wrong SBF file version"},
        {6, 0x324e, "SBF file: unsupported target"},
        {7, 0x30010017, "SBF_FILE_ID mismatch for child SBF files: read 6513249, expected 0"},
        {11, 0xfffffff8, "wrong chunk entry"},
        {14, 2, "a table is larger than its chunk"},
        {15, 4000, "bad name"},
        {16, 1, "bad file record"},
        {21, 172, "bad dependency"},
        {41, 2, "bad entry index"},
        {28, 172, "Primary section not found in file"},
        {32, 168, "Primary section found more than 1 time"},
        {29, 176, "bad import header"},
        {38, 0x200, "bad import header"},
        {38, 1, "Importer Note (sbfIndex 1) has wrong reference to fileID 1"},
        {37, 183, "content lies outside its file"},
        {37, 0xffffffff, "content lies outside its file"},
    };
    for (auto const& [word, value, message] : cases) {
        support::LogCapture log;
        std::vector<uint32_t> file = handMadeFile;
        file[word] = value;
        EXPECT_EQ(loadImage(std::as_bytes(std::span(file))), SBF_RC_FAIL) << message;
        EXPECT_TRUE(log.contains(message)) << message << '\n' << log.text();
    }
    // All these files are refused before the first importer is called.
    EXPECT_EQ(notes.takeCalls(), "");
}

TEST_F(SbfLoader, LogsLittleWhenADamagedSizeTakesContentForChunks) {
    support::LogCapture log;
    addNote(std::string(100'000, '\0'));
    std::vector<std::byte> image = bundle.image(0);
    // Byte 6 is worth 65536 in the size, which now reaches into the zeros of the note. Eight zero
    // bytes look like an empty chunk with id 0, so there are about 8000 of them, and the log must
    // not get a line for each.
    image[6] = std::byte{1};
    EXPECT_EQ(loadImage(image), SBF_RC_FAIL);
    EXPECT_LT(log.texts().size(), 1100u);
}

TEST_F(SbfLoader, BoundsTheReferencesOfAllEntriesTogether) {
    support::LogCapture log;
    std::vector<uint16_t> const longList(UINT16_MAX, format::noReference);
    for (bool const isTooMany : {false, true}) {
        for (int i = 0; i < 9; ++i) {
            // The entries add up over both passes: 9 * 65535 = 589815 references still load, 18 *
            // 65535 = 1179630 do not.
            addNote("a", {.references = longList});
        }
        EXPECT_EQ(load(), isTooMany ? SBF_RC_FAIL : SBF_RC_SUCCESS);
        EXPECT_EQ(log.contains("Wrong SBF file format: too many references"), isTooMany);
    }
}

/// Casts a ray at each shape that it has loaded.
class UsingImporter final : public HDL_IMPORT {
public:
    UsingImporter() : HDL_IMPORT("Used") {}

    bool OnLoadContent(ImportContent const& content) override { return _shapes.OnLoadContent(content); }
    void OnUnloadContent(ImportContent const& content) override { _shapes.OnUnloadContent(content); }

    void OnFileLoaded(ImportContent const& content) override {
        coll::RayResult result;
        auto* const shape = static_cast<coll::Shape*>(content.loader.GetEntryObject(content.entry));
        // The ray goes from z = 4 down to z = -4 and first meets the triangle at z = 2, a quarter
        // of the way, hence the 0.25 expected below.
        shape->raycast({nullptr, {0.2f, 0.2f, 4}, {0.2f, 0.2f, -4}}, result);
        fraction = result.fraction;
    }

    float fraction = 0;

private:
    ShapeImporter _shapes;
};

TEST_F(SbfLoader, SurvivesDamagedTablesAndShapes) {
    UsingImporter importer;
    builder::Corners const triangle[] = {{{{0, 0, 2}, {1, 0, 2}, {0, 1, 2}}}};
    builder::Image image;
    coll::Shape* const inner = &builder::addListShape(image, {&builder::addGridShape(image, triangle, 2)});
    image.setRoot(builder::addListShape(
        image, {&builder::addSphereShape(image, 1), &builder::addSoupShape(image, triangle), inner}));
    uint8_t const other = bundle.addFile("b.sbf", {bundle.addFile("c.sbf")});
    uint16_t const note = addNote("b", {.file = other});
    bundle.addEntry({.typeName = "Used", .version = ShapeImporter::version, .references = {note}}, image);
    ASSERT_EQ(load(), SBF_RC_SUCCESS);
    EXPECT_EQ(importer.fraction, 0.25f);

    loader.UnloadPrimarySBF();
    loader.ProcessYield(0);

    auto const attempt = [&](std::vector<std::byte>& bytes) {
        return data.withOwnDataManager([&] {
            // A damaged file may also leave the loader waiting, so anything but failure counts as
            // accepted.
            bool const isAccepted = loadImage(bytes) != SBF_RC_FAIL;
            loader.UnloadPrimarySBF();
            loader.ProcessYield(0);
            notes.takeCalls();
            return isAccepted;
        });
    };
    support::expectSurvivesDamage(bundle.image(0), attempt, {.maxTruncations = 300, .mutations = 1000});
}

TEST_F(SbfLoader, RefusesShapesOfAnotherVersionAndListsThatHoldThemselves) {
    ShapeImporter const importer;
    support::LogCapture log;
    builder::Image image;
    coll::ListShape& list = builder::addListShape(image, {});
    bundle.addEntry({.typeName = "CollisionShape", .version = 43}, image);
    EXPECT_EQ(load(), SBF_RC_FAIL);
    EXPECT_TRUE(log.contains("Wrong collision version"));

    // The list becomes its own member, so a walk down its members would not end.
    image.link(image.append(list.members), &list);
    // Without a new bundle the entry of version 43 would still be there and could cause the
    // failure.
    bundle = builder::SbfBuilder(primaryPath);
    bundle.addEntry({.typeName = "CollisionShape", .version = 44}, image);
    EXPECT_EQ(load(), SBF_RC_FAIL);
}

TEST_F(SbfLoader, RefusesListsOfShapesThatUnfoldWithoutBounds) {
    ShapeImporter const importer;
    builder::Image image;
    coll::Shape* shape = &builder::addSphereShape(image, 1);
    // Each level holds the one below twice, so 18 shapes unfold to 2^17 = 131072 spheres.
    for (int level = 0; level < 17; ++level) {
        shape = &builder::addListShape(image, {shape, shape});
    }
    image.setRoot(*shape);
    bundle.addEntry({.typeName = "CollisionShape", .version = ShapeImporter::version}, image);
    EXPECT_EQ(load(), SBF_RC_FAIL);
}

} // namespace
} // namespace sbf2
