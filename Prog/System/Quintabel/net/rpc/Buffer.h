#pragma once

#include <cstddef>
#include <span>

namespace net::rpc {

/// Memory to compose one call in. The group copies what it keeps, so it is free again after `endCall`.
class Buffer {
public:
    Buffer() = default;
    Buffer(Buffer const&) = delete;
    Buffer& operator=(Buffer const&) = delete;
    virtual ~Buffer() = default;

    /// Empty when there is no memory to be had.
    virtual std::span<std::byte> acquire() = 0;
    virtual void release(std::span<std::byte>) {}
};

/// Memory that its creator supplies and keeps alive.
class CustomBuffer final : public Buffer {
public:
    explicit CustomBuffer(std::span<std::byte> memory) : _memory(memory) {}
    std::span<std::byte> acquire() override { return _memory; }

private:
    std::span<std::byte> _memory;
};

/// Memory from the default pool, held for the life of this object.
class AllocFreeBuffer final : public Buffer {
public:
    explicit AllocFreeBuffer(size_t size);
    ~AllocFreeBuffer() override;
    std::span<std::byte> acquire() override { return _memory; }

private:
    std::span<std::byte> _memory;
};

/// Memory inside this object.
template <size_t N>
class StackBuffer final : public Buffer {
public:
    std::span<std::byte> acquire() override { return _memory; }

private:
    std::byte _memory[N];
};

/// The buffer that all threads may use at once, of the size that the Manager is configured with.
///
/// It hands out the thread's private buffer or the Manager's shared one. When those are taken, by an
/// enclosing call or by another thread, it borrows from the default pool; so it never blocks and never lends
/// bytes twice.
class ManagerBuffer final : public Buffer {
public:
    static ManagerBuffer buffer;

    std::span<std::byte> acquire() override;
    void release(std::span<std::byte> memory) override;

private:
    friend class Manager;

    static void _createShared(size_t size);
    static void _destroyShared();
    static void _createPrivate(size_t size);
    static void _destroyPrivate();
};

} // namespace net::rpc
