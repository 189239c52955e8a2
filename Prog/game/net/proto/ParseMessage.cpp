#include "game/net/proto/ParseMessage.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/message_lite.h>

namespace net::proto {

bool parseMessage(google::protobuf::MessageLite& message, google::protobuf::io::ZeroCopyInputStream& stream) {
    google::protobuf::io::CodedInputStream input(&stream);
    input.SetRecursionLimit(maxMessageDepth);
    // The limit looks like the end of the stream, so only reading past the maximum tells the two apart.
    input.SetTotalBytesLimit(maxMessageBytes + 1);
    // The library's whole parse would print a line for each message that lacks a field.
    return message.ParsePartialFromCodedStream(&input) && message.IsInitialized() &&
           input.ConsumedEntireMessage() && input.CurrentPosition() <= maxMessageBytes;
}

bool parseMessage(google::protobuf::MessageLite& message, cstl::Bytes bytes) {
    // One byte beyond the limit is enough to fail.
    auto const size = static_cast<int>(std::min<size_t>(bytes.size(), maxMessageBytes + 1));
    google::protobuf::io::ArrayInputStream stream(bytes.data(), size);
    return parseMessage(message, stream);
}

} // namespace net::proto
