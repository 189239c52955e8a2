#include "fs/stream/MemStream.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <new>

namespace fs::stream {
namespace {

constexpr size_t blockAlignment = 16;
constexpr uint32_t minimumGrowth = 2048;
constexpr int64_t largestSize = std::numeric_limits<uint32_t>::max();

} // namespace

MemStream* MemStream::create(uint32_t capacity, mem::PoolPtr const& pool) {
    return new (std::nothrow) MemStream(capacity, pool);
}

bool MemStream::reserve(uint32_t capacity) {
    if (capacity <= _capacity) {
        return true;
    }
    void* const grown = _pool->reallocate(_data, capacity, blockAlignment);
    if (!grown) {
        return false;
    }
    _data = static_cast<uint8_t*>(grown);
    _capacity = capacity;
    return true;
}

uint32_t MemStream::read(void* buffer, uint32_t size) {
    uint32_t const count = std::min(size, _size - _position);
    if (!buffer || count == 0) {
        return 0;
    }
    std::memcpy(buffer, _data + _position, count);
    _position += count;
    return count;
}

uint32_t MemStream::write(void const* buffer, uint32_t size) {
    int64_t const end = int64_t{_position} + size;
    if (!buffer || size == 0 || end > largestSize) {
        return 0;
    }
    if (end > _capacity) {
        int64_t const growth = std::max({size, minimumGrowth, _capacity / 2});
        if (!reserve(static_cast<uint32_t>(std::min(_capacity + growth, largestSize)))) {
            return 0;
        }
    }
    std::memcpy(_data + _position, buffer, size);
    _position += size;
    _size = std::max(_size, _position);
    return size;
}

uint64_t MemStream::seek(int64_t offset, int origin) {
    if (origin < FromCurrent || origin > FromStart || offset > largestSize) {
        return _position;
    }
    uint32_t const bases[] = {_position, _size, 0};
    int64_t const target = bases[origin] + offset;
    if (target < 0 || target > largestSize || !reserve(static_cast<uint32_t>(target))) {
        return _position;
    }
    _position = static_cast<uint32_t>(target);
    if (_position > _size) {
        std::memset(_data + _size, 0, _position - _size);
        _size = _position;
    }
    return _position;
}

} // namespace fs::stream
