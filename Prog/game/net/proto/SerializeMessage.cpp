/*
 * Sizes the stream to the message's exact encoded length before protobuf writes into it; a failed
 * write gives null.
 */
#include "game/net/proto/SerializeMessage.h"

#include <google/protobuf/message_lite.h>

namespace net::proto {

std::unique_ptr<BufferOutputZeroStream> serializeMessage(google::protobuf::MessageLite const& message) {
    auto stream = std::make_unique<BufferOutputZeroStream>(message.ByteSizeLong());
    return message.SerializePartialToZeroCopyStream(stream.get()) ? std::move(stream) : nullptr;
}

} // namespace net::proto
