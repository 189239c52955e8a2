#pragma once

#include "cstl/ByteReader.h"

namespace google::protobuf {
class MessageLite;
namespace io {
class ZeroCopyInputStream;
}
} // namespace google::protobuf

namespace net::proto {

inline constexpr int maxMessageDepth = 64;
inline constexpr int maxMessageBytes = 64 * 1024 * 1024;

/// Clears the message and reads it from the rest of the stream. False when the bytes are damaged, nest too
/// deeply, are too many or lack a required field; the message then holds what was read so far.
///
/// Use it in place of the library's own parse calls, whose limits are far looser.
bool parseMessage(google::protobuf::MessageLite& message, google::protobuf::io::ZeroCopyInputStream& stream);
bool parseMessage(google::protobuf::MessageLite& message, cstl::Bytes bytes);

} // namespace net::proto
