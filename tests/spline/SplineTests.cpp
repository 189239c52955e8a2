/*
 * Checks reading, writing and evaluating splines, from files in the chunk format to plain tables
 * of numbers. A spline of keys is read from bytes and sampled at even distances into a uniform
 * one, whose values the tests compare. A handmade file serves as the sound original, into which
 * single faults are patched to see which message each one gives. The rest covers saving and
 * loading again, positions outside the keys, integrals, and a spline stored in an image.
 */
#include "cstl/ByteReader.h"
#include "datamng/LoadFile.h"
#include "fs/System.h"
#include "spline/SplineReader.h"
#include "spline/SplineWriter.h"
#include "spline/Table.h"
#include "spline/UniformSpline.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/files/MemoryDrive.h"
#include "tests/support/log/LogCapture.h"
#include "tools/builder/Image.h"
#include "tools/builder/spline/SplineFile.h"

#include <gmock/gmock.h>

#include <cmath>

namespace {

using namespace math::spline;
using namespace std::string_literals;
using testing::ElementsAre;
using testing::FieldsAre;

// Made by hand: the keys (0, 1) and (1, 3), among chunks that the reader must skip.
// clang-format off
std::string const handMade =
    /*  0 */ "\x01\x58" "\x0A\0\0\0" "\0\0\6\0"
    /* 10 */ "\x02\x48" "\x12\0\0\0" "S\0"
    /* 18 */ "\x07\x38" "\x1C\0\0\0" "????"
    /* 28 */ "\x00\x92" "\x6E\0\0\0" "NLPS"
    /* 38 */ "\x5E\x30" "\x30\0\0\0" "\x11\2\0\0"
    /* 48 */ "\x5A\x80" "\x40\0\0\0" "??????????"
    /* 64 */ "\x5D\x86" "\x6E\0\0\0" "\2\0\0\0"
    /* 74 */ "\x5B\x80" "\x5C\0\0\0" "????" "\0\0\0\0" "\0\0\x80\x3F"
    /* 92 */ "\x5B\x80" "\x6E\0\0\0" "????" "\0\0\x80\x3F" "\0\0\x40\x40"s;
// clang-format on

std::vector<float> samplesOf(OwnedUniformSpline const& spline) {
    // A spline that failed to load turns into an empty list, so callers can compare or test for
    // failure without looking at a pointer.
    return spline ? std::vector(spline->values, spline->values + spline->count) : std::vector<float>();
}

std::vector<float> sample(cstl::Bytes file, uint32_t count) {
    return samplesOf(loadSampled(fs::openMemoryStream(file.data(), file.size()), count));
}

TEST(SplineFiles, EveryKindOfKeysIsSampledEvenly) {
    using builder::buildSplineFile;
    // Five samples lie at 0, 0.25, 0.5, 0.75 and 1. Where the keys end at 0.75, the last value
    // holds up to 1. Stepped keys at 0, 0.6 and 1 keep their value until the next one, hence 1, 1,
    // 1, 2, 3. Uniform keys ignore their positions: three of them, all at 9, count as 0, 0.5 and
    // 1.
    EXPECT_THAT(sample(cstl::asBytes(handMade), 5), ElementsAre(1, 1.5, 2, 2.5, 3));
    EXPECT_THAT(sample(buildSplineFile({{0, 4}, {0.25f, 8}, {0.75f, 0}}), 5), ElementsAre(4, 8, 4, 0, 0));
    EXPECT_THAT(sample(buildSplineFile({{0, 1}, {0.6f, 2}, {1, 3}}, format::SteppedKeys), 5),
                ElementsAre(1, 1, 1, 2, 3));
    EXPECT_THAT(sample(buildSplineFile({{9, 0}, {9, 4}, {9, 0}}, format::UniformKeys), 5),
                ElementsAre(0, 2, 4, 2, 0));
    EXPECT_THAT(sample(buildSplineFile({{0, 7}}, format::UniformKeys), 2), ElementsAre(7, 7));
    EXPECT_THAT(sample(cstl::asBytes(handMade), 1), ElementsAre(1));
    EXPECT_THAT(sample(cstl::asBytes(handMade), 0), ElementsAre());
}

TEST(SplineFiles, FaultsAreNamedAndLeaveNothingUndefined) {
    struct Case {
        size_t offset;
        std::string bytes;
        std::string message;
        // The number of keys that still come out. It is 0 where the file is refused, and 2 where
        // the fault is logged but a spline is returned all the same.
        size_t keyCount = 0;
    };
    std::string const corrupted = "Spline file is cut short or corrupted at offset ";
    // The offsets are those in the margin of handMade. The lone zero byte needs its `s` suffix,
    // since a plain literal would become an empty string and replace nothing. Numbers in the
    // messages follow from the patched byte: 3 above 0x11 gives 3 * 256 + 17 = 785.
    Case const cases[] = {
        {0, "\x02", "Wrong file signature 22530: file is corrupted or not .SB format"},
        {20, "\x12", corrupted + "24"},
        {34, "X", "Wrong entry chunk definition"},
        {38, "\x5F", "Unknown R3D spline type"},
        {45, "\3", "Unsupported spline type 785"},
        {48, "\x5A\x06", "Old style spline - unsupported", 2},
        {50, "\x30", corrupted + "54"},
        {70, "\0"s, corrupted + "74"},
        {73, "\x7F", corrupted + "74"},
        {92, "\x5C", "Wrong MODB_SPL_KEYENTRY chunk definition", 2},
    };
    for (Case const& test : cases) {
        // A new capture for each case, so that exactly one message can be expected.
        support::LogCapture const log;
        std::string const file = std::string(handMade).replace(test.offset, test.bytes.size(), test.bytes);
        auto const spline =
            loadSplineFromStream(fs::FILE_TIO_CHUNK_READER::OpenMem(file.data(), file.size()));
        EXPECT_THAT(log.texts(), ElementsAre(test.message));
        ASSERT_EQ(spline ? spline->keys.size() : 0, test.keyCount) << test.message;
        // The second key could not be read, yet it is counted, so it must hold zeros and not
        // whatever was in memory.
        if (test.offset == 92) {
            EXPECT_THAT(spline->keys[1], FieldsAre(0, 0, KeySpline::Linear));
        }
    }

    // A file that is sound but holds no keys is refused without a word.
    support::expectSurvivesDamage(cstl::asBytes(handMade),
                                  [](auto const& bytes) { return !sample(bytes, 9).empty(); },
                                  {.mutations = 3000, .expectsLoggedRefusals = false});
}

TEST(SplineFiles, ASavedSplineLoadsBackAndARefusedOneSparesTheFile) {
    support::ExpandingFileSystem const fileSystem;
    support::LogCapture const log;
    float values[] = {1, 5, -2, 0, 3, 3, 8, 4};
    UniformSpline spline;
    spline.values = values;
    spline.count = 8;
    // No drive is there yet, so both calls fail. As the first answers false, || goes on to the
    // second, and each leaves its message in the log.
    EXPECT_FALSE(mathSplSaveBin(&spline, "a.sb") || loadSplineBin("a.sb"));

    fs::System::AddDrive<support::MemoryDrive>();
    EXPECT_TRUE(mathSplSaveBin(&spline, "a.sb"));
    // A count of 6 is refused, and so is saving as text. Loading afterwards must still give the
    // eight values saved before, which shows that neither call touched the file.
    spline.count = 6;
    EXPECT_FALSE(mathSplSaveBin(&spline, "a.sb") || mathSplSaveTxt(&spline, "a.sb"));
    EXPECT_THAT(samplesOf(mathSplLoadBin("a.sb", 8)), testing::Pointwise(testing::FloatNear(1e-4f), values));
    EXPECT_THAT(log.texts(),
                ElementsAre("Failed to open file a.sb for writing", "Failed to open spline file a.sb",
                            "Wrong number of keypoints 6 in spline", "Function not implemented"));
}

TEST(KeySpline, BehavesOutsideItsKeysAsItIsTold) {
    // Asks half a unit before the first key and half a unit after the last. Extrapolating
    // continues the outer slopes: 10 - 0.5 * 10 = 5 and 50 + 0.5 * 30 = 65. Cycling repeats the
    // span of 2, so 0.5 becomes 2.5 with the value 35, and 3.5 becomes 1.5 with 15.
    auto const valuesFor = [](KeySpline::Behaviour behaviour) {
        KeySpline const spline{{{1, 10}, {2, 20}, {3, 50}}, behaviour, behaviour};
        return std::pair(spline.evaluate(0.5f, 0).value, spline.evaluate(3.5f, 0).value);
    };
    EXPECT_THAT(valuesFor(KeySpline::Constant), FieldsAre(10, 50));
    EXPECT_THAT(valuesFor(KeySpline::Extrapolate), FieldsAre(5, 65));
    EXPECT_THAT(valuesFor(KeySpline::Cycle), FieldsAre(35, 15));

    // A straight line would give 5 halfway between these keys, but with a second argument of 0.2,
    // wider than their distance of 0.1, the value stays at 1. A single key has no slope to
    // extrapolate and gives its own value, and a spline without keys gives 0.
    EXPECT_EQ((KeySpline{{{0, 1}, {0.1f, 9}, {1, 9}}}.evaluate(0.05f, 0.2f).value), 1);
    EXPECT_EQ((KeySpline{{{0, 4}}, KeySpline::Extrapolate}.evaluate(-1, 0).value), 4);
    EXPECT_EQ(KeySpline().evaluate(0, 0).value, 0);
}

TEST(SplineTables, InterpolateAndIntegrate) {
    float const table[] = {0, 4, 2}; // Its two halves have the areas 1 and 1.5.
    // Positions outside 0 to 1 are held at the nearest end, and NaN gives the first entry.
    for (auto const& [t, value] :
         {std::pair(-3.0f, 0.0f), {NAN, 0}, {0.25f, 2}, {0.75f, 3}, {1, 2}, {7, 2}}) {
        EXPECT_FLOAT_EQ(math::interpolateTable(table, 3, t), value) << t;
    }

    struct Case {
        float a, b, area;
    };
    // The table repeats with a period of 1 and an area of 2.5, so 0 to 2.5 gives 2 * 2.5 + 1 = 6.
    // From -0.25 to 0.25 it takes the last quarter, 0.625, and the first, 0.25, which makes 0.875.
    // Swapped limits change the sign.
    Case const cases[] = {
        {0, 1, 2.5f},           {0.125f, 0.25f, 0.1875f}, {0.25f, 0.75f, 1.625f}, {0, 2.5f, 6},
        {3.75f, 4.25f, 0.875f}, {-0.25f, 0.25f, 0.875f},  {-0.5f, -0.25f, 0.75f}, {1, 0, -2.5f}};
    for (Case const& test : cases) {
        EXPECT_NEAR(integrateTableRepeating(table, 3, test.a, test.b), test.area, 1e-5)
            << test.a << " " << test.b;
    }
    // A single entry counts as constant, so 4 * 0.5 = 2. Without a spline, the last argument is
    // the answer.
    EXPECT_EQ(integrateTable(table + 1, 1, 0, 0.5f), 2);
    EXPECT_EQ(integrate(nullptr, 0, 1, 9), 9);
}

TEST(UniformSpline, LoadsFromAnImage) {
    builder::Image image;
    auto& stored = image.add<UniformSpline>();
    image.setArray(stored.values, {1.0f, 3.0f});
    image.setText(stored.name, "ramp");
    stored.count = 2;
    support::DataFolder data;
    data.writeImage("/ramp", image);

    auto const spline = datamng::loadFile<UniformSpline>("/ramp");
    ASSERT_TRUE(spline.get());
    EXPECT_STREQ(spline->name, "ramp");
    // The line from 1 to 3 has the area 2 between 0 and 1. The fallback is 0, so it cannot be
    // mistaken for the result.
    EXPECT_EQ(integrate(spline.get(), 0, 1, 0), 2);
}

} // namespace
