/*
 * Fills a byte buffer and keeps its limit between zero and the capacity. Arguments are checked
 * before anything changes, so a failed call leaves the buffer as it was.
 */
#include "platform/base/ByteBuffer.h"

#include <algorithm>

namespace Tizen::Base {

result ByteBuffer::Construct(int capacity) {
    if (capacity < 0) {
        return Result::InvalidArgument;
    }
    _bytes.assign(capacity, 0);
    _limit = capacity;
    return Result::Success;
}

result ByteBuffer::Construct(void const* bytes, int offset, int length, int capacity) {
    // These checks also rule out a negative capacity, so the call to the other Construct can't
    // fail.
    if (offset < 0 || length < 0 || length > capacity || (!bytes && length > 0)) {
        return Result::InvalidArgument;
    }
    Construct(capacity);
    std::copy_n(static_cast<std::uint8_t const*>(bytes) + offset, length, _bytes.begin());
    // With length 4 and capacity 6, the limit is 4 and the last two bytes stay zero.
    _limit = length;
    return Result::Success;
}

result ByteBuffer::SetLimit(int limit) {
    if (limit < 0 || limit > GetCapacity()) {
        return Result::OutOfRange;
    }
    _limit = limit;
    return Result::Success;
}

result ByteBuffer::GetByte(int index, std::uint8_t& value) const {
    if (index < 0 || index >= _limit) {
        return Result::OutOfRange;
    }
    value = _bytes[index];
    return Result::Success;
}

} // namespace Tizen::Base
