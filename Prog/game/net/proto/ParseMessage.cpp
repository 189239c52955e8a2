#include "game/net/proto/ParseMessage.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message_lite.h>

namespace net::proto {

bool parseMessage(google::protobuf::MessageLite& message, google::protobuf::io::ZeroCopyInputStream& stream) {
    google::protobuf::io::CodedInputStream input(&stream);
    input.SetRecursionLimit(maxMessageDepth);
    // The limit looks like the end of the stream, so only reading past the maximum tells the two apart.
    input.SetTotalBytesLimit(maxMessageBytes + 1);
    return message.ParseFromCodedStream(&input) && input.ConsumedEntireMessage() &&
           input.CurrentPosition() <= maxMessageBytes;
}

} // namespace net::proto
