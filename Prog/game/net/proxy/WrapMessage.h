#pragma once

#include "game/net/proto/SerializeMessage.h"

namespace net::proxy {

/// The message inside a `wrapper.Wrapper` with this id, ready to be sent as one frame. Null, with an error in
/// the log, when it is too long for that.
std::unique_ptr<proto::BufferOutputZeroStream> wrapMessage(google::protobuf::MessageLite const& message,
                                                           char const* id);

} // namespace net::proxy
