/*
 * Checks the random generator word by word, then float-to-integer saturation and the count of
 * trailing zero bits. The generator tests compare draws with a known opening sequence; a later
 * word in its expected place proves how many were used before it.
 */
#include "cstl/Saturate.h"
#include "math/RandGen.h"
#include "math/Scalar.h"

#include <gtest/gtest.h>

#include <cmath>

namespace math {
namespace {

/// How the published generator starts.
constexpr uint32_t firstWords[] = {3701687786, 458299110, 2500872618, 3633119408, 516391518};

TEST(RandGen, DrawsThePublishedSequenceAndRestartsIt) {
    // The first pass needs the shared generator untouched, so code that draws from it earlier in
    // the same process would break this test. The reset after each pass also leaves it rewound.
    RandGen& random = RandGen::getGlobal();
    for (int pass = 0; pass < 2; ++pass) {
        for (uint32_t word : firstWords) {
            EXPECT_EQ(random.getUInt32(), word);
        }
        random.reset(123456789);
    }
}

TEST(RandGen, EachGetMapsExactlyOneWord) {
    RandGen random;
    // The first word without its top bit: 3701687786 - 2147483648 = 1554204138.
    EXPECT_EQ(random.getInt(), 1554204138);
    EXPECT_EQ(random.getIntInRange(-3, 3), -3 + static_cast<int>(firstWords[1] % 7));
    // The third word divided by 2^32 is about 0.58228, which lands at 15.8228 between 10 and 20.
    EXPECT_NEAR(random.getFloatInRange(10, 20), 15.8228, 1e-4);
    EXPECT_EQ(random.getIntInRange(5, 5), 5);
    // Getting the fifth word shows that the four calls above took one each, even for the range 5
    // to 5.
    EXPECT_EQ(random.getUInt32(), firstWords[4]);
}

TEST(RandGen, FullAndEmptyRangesDoNotDivideByZero) {
    RandGen random;
    // The full range holds 2^32 values, a count that wraps to 0 in 32 bits, so the word has to be
    // used without a remainder.
    EXPECT_EQ(random.getUInt32InRange(0, UINT32_MAX), firstWords[0]);
    EXPECT_EQ(random.getIntInRange(INT32_MIN, INT32_MAX), INT32_MIN + static_cast<int>(firstWords[1]));
    // An empty range also has a count of 0. It gives the lower bound and still uses up a word.
    EXPECT_EQ(random.getIntInRange(1, 0), 1);
    EXPECT_EQ(random.getUInt32InRange(8, 7), 8u);
    EXPECT_EQ(random.getUInt32(), firstWords[4]);
}

TEST(Saturate, TruncatesClampsAndTurnsNanIntoZero) {
    struct Case {
        float value;
        int32_t asSigned;
        uint32_t asUnsigned;
    };
    // 2147483520 is the largest float below 2^31. At 2^31 the signed result is clamped while the
    // unsigned one still fits.
    for (Case const& c : {Case{2.9f, 2, 2},
                          {-2.9f, -2, 0},
                          {2147483520.0f, 2147483520, 2147483520},
                          {0x1p31f, INT32_MAX, 0x80000000},
                          {0x1p32f, INT32_MAX, UINT32_MAX},
                          {-INFINITY, INT32_MIN, 0},
                          {NAN, 0, 0}}) {
        EXPECT_EQ(cstl::saturate<int32_t>(c.value), c.asSigned) << c.value;
        EXPECT_EQ(cstl::saturate<uint32_t>(c.value), c.asUnsigned) << c.value;
    }
    EXPECT_EQ(cstl::saturate<int64_t>(1e300), INT64_MAX);
}

TEST(Scalar, ZeroHasNoTrailingZeros) {
    // Zero has no lowest set bit, and the answer here is 0, not the width of 32.
    EXPECT_EQ(nTrailingZeros(0), 0u);
    EXPECT_EQ(nTrailingZeros(0x80000000), 31u);
}

} // namespace
} // namespace math
