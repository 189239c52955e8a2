#pragma once

#include "fs/stream/Stream.h"
#include "mem/Pool.h"

namespace fs::stream {

/// A stream over one block of a pool, which grows as needed. When it cannot grow, nothing changes.
class MemStream final : public Stream {
public:
    MemStream(uint32_t capacity, mem::PoolPtr const& pool) : _pool(pool) { reserve(capacity); }
    ~MemStream() override { _pool->deallocate(_data); }

    /// The caller deletes it; null when memory runs out.
    static MemStream* create(uint32_t capacity, mem::PoolPtr const& pool);

    /// Grows the block to exactly `capacity` when it is smaller.
    bool reserve(uint32_t capacity);

    uint8_t const* getData() const { return _data; }
    uint32_t getSize() const { return _size; }
    uint32_t getCapacity() const { return _capacity; }

    uint32_t read(void* buffer, uint32_t size) override;
    uint32_t write(void const* buffer, uint32_t size) override;
    bool flush() override { return true; }
    bool isEof() override { return _position == _size; }
    uint64_t tell() override { return _position; }
    /// Seeking beyond the end lengthens the stream with zeros.
    uint64_t seek(int64_t offset, int origin) override;

private:
    mem::PoolPtr _pool;
    uint8_t* _data = nullptr;
    uint32_t _capacity = 0;
    uint32_t _size = 0;
    uint32_t _position = 0;
};

} // namespace fs::stream
