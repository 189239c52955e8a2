/*
 * Checks the checksum behind type ids against a known value and zlib, and then the ids built on
 * it. An ordinary type's id is the CRC-32 of its qualified name, or of a name it declares. A
 * template's id adds weighted ids of its arguments to the checksum of its own name, with unsigned
 * wrap-around.
 */
#include "cstl/ArrayCompile.h"
#include "cstl/ArrayRuntime.h"
#include "cstl/BidirectionalList.h"
#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/Pointer.h"
#include "cstl/RefPtr.h"
#include "cstl/StringF.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <numeric>

namespace anim {
class Transition;
}

namespace gfx::ios {
struct Shader;
}

namespace sample {

struct Renamed {
    DECLARE_TYPE_ID(Renamed, typeIdOfName("vgrid::Face"));
};

struct Derived : Renamed {
    struct Nested {};
};

} // namespace sample

namespace {

using rtti::typeId;

uint32_t crc(std::string_view text) {
    return crc32(0, reinterpret_cast<Bytef const*>(text.data()), text.size());
}

TEST(Crc32, GivesTheStandardSumHoweverTheBytesAreSplit) {
    constexpr uint32_t atCompileTime = typeIdOfName("123456789");
    EXPECT_EQ(atCompileTime, 0xCBF43926);
    EXPECT_EQ(crc32Block("123456789", 9), 0xCBF43926);
    EXPECT_EQ(crc32Block(nullptr, 0), 0u);

    std::string text(300, 0);
    std::iota(text.begin(), text.end(), 0);
    // Splits of 0 and 300 leave one piece empty; 1, 3 and 5 start the second piece off a four-byte
    // step.
    for (size_t split : {0, 1, 3, 4, 5, 299, 300}) {
        uint32_t state;
        crc32Init(state);
        crc32Update(state, text.data(), split);
        crc32Update(state, nullptr, 0);
        crc32Update(state, text.data() + split, text.size() - split);
        EXPECT_EQ(crc32Final(state), crc(text)) << split;
    }
}

TEST(TypeId, MatchesTheIdsInStoredImages) {
    using TransitionLinks = cstl::ExclusiveBidirectionalList<anim::Transition>::Item;
    // Literal values, unlike computed ones, catch a change to the naming rules themselves, which
    // would orphan ids already stored.
    EXPECT_EQ(typeId<gfx::ios::Shader>, 0xC111D0ED);
    EXPECT_EQ(typeIdOfName("gfx::Shader::ParamInfo"), 0xCF5CFB98);
    EXPECT_EQ(typeId<cstl::ArrayRuntime<float>>, 0x9BCA3785);
    EXPECT_EQ(typeId<cstl::StringF<64>>, 0xD236FDA3);
    EXPECT_EQ(typeId<TransitionLinks>, 0x49011581u);
}

TEST(TypeId, FollowsTheNamingRules) {
    EXPECT_EQ(typeId<unsigned char>, crc("unsigned char"));
    EXPECT_EQ(typeId<unsigned short>, crc("unsigned short"));
    EXPECT_EQ(typeId<unsigned>, crc("unsigned int"));
    EXPECT_EQ(typeId<sample::Renamed const>, crc("vgrid::Face"));
    // The declared name stays with Renamed; a derived class and its nested types go by their own.
    EXPECT_EQ(typeId<sample::Derived>, crc("sample::Derived"));
    EXPECT_EQ(typeId<sample::Derived::Nested>, crc("sample::Derived::Nested"));
    // The pointee counts as char, so pointers to different classes share an id.
    EXPECT_EQ(typeId<cstl::Pointer<sample::Derived>>, crc("cstl::Pointer") + 3 * crc("char"));
    EXPECT_EQ((typeId<cstl::ArrayCompile<uint8_t, 12>>),
              crc("cstl::ArrayCompile") + 3 * crc("unsigned char") + 204);
    EXPECT_EQ(typeId<cstl::BidirectionalListStoreItem<cstl::RefPtr<cstl::RefObject>>>,
              crc("cstl::BidirectionalListStoreItem") + 3 * (crc("cstl::RefPtr") + 3 * crc("char")));
}

} // namespace
