/*
 * Tests the zero-copy streams over a buffer, and the size limit of parseMessage(), at their edges:
 * used up, backed up, empty and one byte too long.
 */
#include "game/net/proto/BufferInputZeroStream.h"
#include "game/net/proto/BufferOutputZeroStream.h"
#include "game/net/proto/ParseMessage.h"
#include "protocol/wrapper.pb.h"

#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <gtest/gtest.h>

namespace {

using namespace net::proto;

TEST(BufferStreams, TheOutputHandsOutItsRestAndNeverGrows) {
    BufferOutputZeroStream stream(10);
    void* data = nullptr;
    int size = 0;
    EXPECT_TRUE(stream.Next(&data, &size) && size == 10);
    stream.BackUp(3);
    EXPECT_EQ(stream.bytes().size(), 7u);
    EXPECT_TRUE(stream.Next(&data, &size) && size == 3 && data == &stream.buffer()[7]);
    EXPECT_FALSE(stream.Next(&data, &size));
    stream.BackUp(2);
    // Only 2 bytes are left, so the skip fails, yet it uses them up and the count ends at 10.
    EXPECT_FALSE(stream.Skip(5));
    EXPECT_EQ(stream.ByteCount(), 10);

    BufferOutputZeroStream empty(0);
    EXPECT_FALSE(empty.Next(&data, &size));
    EXPECT_NE(empty.buffer().data(), nullptr);
}

TEST(BufferStreams, TheInputReadsItsOwnCopy) {
    char source[] = {'a', 'b', 'c', 'd'};
    BufferInputZeroStream stream(std::as_bytes(std::span(source)));
    // Without a copy the stream would now read "?d".
    source[2] = '?';
    void const* data = nullptr;
    int size = 0;
    EXPECT_TRUE(stream.Skip(2) && stream.Next(&data, &size));
    EXPECT_EQ(std::string_view(static_cast<char const*>(data), size), "cd");
    stream.BackUp(1);
    // From position 3 of 4, a negative skip is refused. One that goes too far is refused as well,
    // but leaves the count at 4.
    EXPECT_FALSE(stream.Skip(-1) || stream.Skip(10));
    EXPECT_EQ(stream.ByteCount(), 4);
    EXPECT_FALSE(BufferInputZeroStream(std::span<std::byte>()).Next(&data, &size));
}

TEST(ParseMessage, RefusesMoreThanTheSizeLimitEvenWhenAFieldEndsThere) {
    // Two bytes for the empty id, one for the key of data and four for its length.
    constexpr int framingBytes = 7;
    for (int excess : {0, 1}) {
        wrapper::Wrapper message;
        message.set_id("");
        message.mutable_data()->resize(maxMessageBytes - framingBytes + excess);
        std::string const bytes = message.SerializePartialAsString();
        ASSERT_EQ(bytes.size(), size_t(maxMessageBytes + excess));
        google::protobuf::io::ArrayInputStream stream(bytes.data(), static_cast<int>(bytes.size()));
        EXPECT_EQ(parseMessage(message, stream), excess == 0);
    }
}

} // namespace
