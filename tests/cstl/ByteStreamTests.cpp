#include "cstl/ByteWriter.h"
#include "cstl/Varint.h"

#include <gtest/gtest.h>

namespace {

using namespace std::string_view_literals;
using cstl::ByteReader;
using cstl::ByteWriter;

TEST(ByteStreams, AgreeWithHandWrittenBytesInBothOrders) {
    std::pair<std::endian, std::string_view> const cases[] = {
        {std::endian::little, "\x07\x34\x12\0\0\x80\x3F\0hi\0\xFE\xFF\xFF\xFF\xFF\xFF\xFF\xFF"sv},
        {std::endian::big, "\x07\x12\x34\x3F\x80\0\0\0hi\0\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFE"sv},
    };
    for (auto const& [order, expected] : cases) {
        std::vector<std::byte> bytes{std::byte{7}};
        ByteWriter writer(bytes, order);
        writer.write<uint16_t>(0).write(1.0f).align(4).writeCString("hi").write<int64_t>(-2);
        writer.patch<uint16_t>(1, 0x1234);
        EXPECT_EQ(cstl::asText(bytes), expected);

        ByteReader reader(cstl::asBytes(expected), order);
        EXPECT_EQ(reader.read<uint8_t>(), 7);
        EXPECT_EQ(reader.readBlock(2).read<uint16_t>(), 0x1234);
        EXPECT_EQ(reader.read<float>(), 1.0f);
        reader.align(4);
        EXPECT_EQ(reader.readCString(), "hi");
        EXPECT_EQ(reader.read<int64_t>(), -2);
        EXPECT_TRUE(reader.ok() && reader.atEnd());
    }
}

TEST(ByteReader, StaysFailedAfterLeavingItsBytes) {
    std::function<void(ByteReader&)> const overruns[] = {
        [](ByteReader& reader) { EXPECT_EQ(reader.read<uint32_t>(), 0u); },
        [](ByteReader& reader) { EXPECT_TRUE(reader.readBytes(0x100000001).empty()); },
        [](ByteReader& reader) { EXPECT_TRUE(reader.readCString().empty()); },
        [](ByteReader& reader) { EXPECT_FALSE(reader.readBlock(4).ok()); },
        [](ByteReader& reader) { EXPECT_FALSE(reader.seek(4)); },
        [](ByteReader& reader) { EXPECT_FALSE(reader.skip(~uint64_t{0})); },
    };
    for (auto const& overrun : overruns) {
        ByteReader reader("abc", 3);
        overrun(reader);
        EXPECT_EQ(reader.read<char>(), 0);
        EXPECT_FALSE(reader.ok());
    }
}

TEST(ByteReader, LooksElsewhereWithoutMovingAndForgivesMissingPaddingOnlyOnRequest) {
    ByteReader reader("abcdef", 6);
    reader.skip(1);
    EXPECT_EQ(reader.at(5).read<char>(), 'f');
    EXPECT_FALSE(reader.at(7).ok());
    reader.skipPadding(4);
    EXPECT_EQ(reader.read<char>(), 'e');
    EXPECT_FALSE(ByteReader(reader).align(4));
    reader.skipPadding(4);
    EXPECT_TRUE(reader.ok() && reader.atEnd());
}

TEST(ByteWriter, StoresNothingOnceItsBufferHasOverflowed) {
    char buffer[] = "....";
    ByteWriter writer(buffer, 3);
    EXPECT_TRUE(writer.writeText("ab").ok());
    EXPECT_FALSE(writer.writeText("cd").write('e').patch(0, 'f').ok());
    EXPECT_STREQ(buffer, "ab..");
    EXPECT_FALSE(ByteWriter(buffer, 3).write('a').patch<uint16_t>(0, 0).ok());
}

TEST(Varint, UsesSevenBitGroups) {
    std::pair<uint64_t, std::string_view> const cases[] = {
        {0, "\0"sv},
        {127, "\x7F"},
        {300, "\xAC\x02"},
        {0xFFFFFFFF, "\xFF\xFF\xFF\xFF\x0F"},
        {~uint64_t{0}, "\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01"},
    };
    for (auto const& [value, encoded] : cases) {
        std::vector<std::byte> bytes;
        ByteWriter(bytes).writeVarint(value);
        EXPECT_EQ(cstl::asText(bytes), encoded);
        EXPECT_EQ(cstl::varintSize(value), encoded.size());
        EXPECT_EQ(ByteReader(bytes).readVarint64(), value);
        EXPECT_EQ(ByteReader(bytes).readVarint32(), value <= 0xFFFFFFFF ? value : 0);
    }
}

TEST(Varint, RefusesWhatIsCutShortOrTooWide) {
    for (std::string_view bad : {""sv, "\x80"sv, "\xFF\xFF\xFF\xFF\x10"sv, "\x80\x80\x80\x80\x80\0"sv}) {
        ByteReader reader(cstl::asBytes(bad));
        EXPECT_EQ(reader.readVarint32(), 0u);
        EXPECT_FALSE(reader.ok());
    }
}

} // namespace
