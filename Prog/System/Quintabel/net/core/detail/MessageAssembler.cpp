#include "net/core/detail/MessageAssembler.h"

namespace net::core::detail {

MessageAssembler::Status MessageAssembler::collect(cstl::Bytes& chunk, size_t length,
                                                   mem::PoolPtr const& pool, cstl::Bytes& message) {
    cstl::Bytes const piece = chunk.first(std::min(chunk.size(), length - _filled));
    chunk = chunk.subspan(piece.size());
    if (piece.size() == length) {
        message = piece;
        return Status::Complete;
    }
    if (piece.empty()) {
        return Status::Incomplete;
    }

    if (length > _storage().size()) {
        _heap = {};
        _heap = mem::PoolArray<std::byte>(pool, length);
        if (_heap.empty()) {
            return Status::OutOfMemory;
        }
    }
    std::memcpy(_storage().data() + _filled, piece.data(), piece.size());
    _filled += piece.size();
    if (_filled < length) {
        return Status::Incomplete;
    }
    _filled = 0;
    message = _storage().first(length);
    return Status::Complete;
}

void MessageAssembler::reset() {
    _heap = {};
    _filled = 0;
}

} // namespace net::core::detail
