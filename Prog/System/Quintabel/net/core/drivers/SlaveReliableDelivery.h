#pragma once

#include "net/core/Driver.h"

namespace net::core::drivers {

struct LinkPair {
    LinkPtr master;
    LinkPtr slave;
};

/// Makes two links of one datagram link; the peer does the same.
///
/// The master carries unreliable messages, as `lower` does. The slave's arrive once and in order: they wait
/// in a ring of `ringSize` bytes and ride in every datagram of the master until the peer has acknowledged
/// them, so they move only while both masters send. A datagram takes as many as fit. A full ring, a message
/// that fits no datagram or a peer that breaks the protocol disconnects both. On failure, which is logged,
/// both are null.
LinkPair createSlaveReliableDelivery(LinkPtr const& lower, uint32_t ringSize, mem::PoolPtr const& pool);

} // namespace net::core::drivers
