#pragma once

#include "net/core/Driver.h"

namespace net::core::drivers {

/// Decides, for each message on each link, what the packing layer does with it.
class FlushPolicy {
public:
    /// Any other value drops the message.
    enum class Decision : uint32_t {
        Append,          ///< keep the message in the buffer
        FlushThenAppend, ///< send the buffer, even if empty, and keep the message
        SendTogether,    ///< send the buffer and the message as one packet
        SendSeparately,  ///< send the buffer, even if empty, and then the message
    };

    virtual ~FlushPolicy() = default;

    /// `used` is the fill of the link's buffer and `framedSize` what the message would add to it.
    /// A message that is to be kept but does not fit is sent separately. Runs on the sender's thread.
    virtual Decision decide(uint32_t used, PacketChain const& message, uint32_t framedSize) = 0;
};

/// Packs several messages, each behind a 4-byte length, into one packet of `lower`, and unpacks them again.
/// Every link has a buffer of `bufferSize` bytes. `policy` must outlive the driver. Null without memory or
/// `lower`.
DriverPtr createMultiMessage(DriverPtr const& lower, uint32_t linkCount, uint32_t bufferSize,
                             FlushPolicy& policy, mem::PoolPtr const& pool);

} // namespace net::core::drivers
