#pragma once

#include <bit>
#include <cstdint>

namespace net::rpc::groups {

/// What stands before the arguments of each call in a record file.
struct RecordHeader {
    uint32_t objectId;
    uint32_t methodIndex;
    uint32_t argumentsSize;
};

static_assert(sizeof(RecordHeader) == 12 && std::endian::native == std::endian::little);

} // namespace net::rpc::groups
