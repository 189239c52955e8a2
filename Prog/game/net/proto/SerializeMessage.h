#pragma once

#include "game/net/proto/BufferOutputZeroStream.h"

#include <memory>

namespace google::protobuf {
class MessageLite;
}

namespace net::proto {

/// A stream that holds just the message, even if that lacks required fields. Null without memory.
std::unique_ptr<BufferOutputZeroStream> serializeMessage(google::protobuf::MessageLite const& message);

} // namespace net::proto
