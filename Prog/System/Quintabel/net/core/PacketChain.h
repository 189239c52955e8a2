#pragma once

#include "cstl/ByteReader.h"

namespace net::core {

class Link;

/// One outgoing packet, in parts that lie on the senders' stacks for the length of one send.
/// Its bytes are those of `prefix`, then `bytes`, then those of `next`; so a layer adds a header without
/// copying.
struct PacketChain {
    cstl::Bytes bytes;
    PacketChain const* next = nullptr;
    PacketChain const* prefix = nullptr;

    /// Calls `visit(cstl::Bytes)` for each part, in order.
    template <class Visitor>
    void forEachPart(Visitor&& visit) const {
        for (PacketChain const* node = this; node; node = node->next) {
            if (node->prefix) {
                node->prefix->forEachPart(visit);
            }
            visit(node->bytes);
        }
    }

    size_t totalSize() const;
    uint32_t crc32() const;

    /// `destination` has room for `totalSize()` bytes.
    void copyTo(std::byte* destination) const;
};

/// The links that one send goes to. Layers rewrite and relink the nodes, so a list serves for one send only.
/// The sender holds a use of each link.
struct SendTargetList {
    Link* link;
    SendTargetList* next = nullptr;
};

} // namespace net::core
