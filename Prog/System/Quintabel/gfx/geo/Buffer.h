#pragma once

#include "gfx/ios/oes20.h"

#include <cstddef>
#include <span>

namespace gfx::geo {

/// Owns a GL buffer. Whoever holds one releases it before the background, and creates it again afterwards.
class Buffer {
public:
    enum Kind { Vertices, Indices };

    explicit Buffer(Kind kind) : _kind(kind) {}
    Buffer(Buffer const&) = delete;
    Buffer& operator=(Buffer const&) = delete;
    ~Buffer() { release(); }

    /// Both replace what it held.
    void createStatic(std::span<std::byte const> contents);
    void createDynamic(size_t size);

    /// Overwrites a part of a buffer that has been created.
    void update(size_t offset, std::span<std::byte const> bytes);
    void release();

    gfx::ios::oes20::Name name() const { return _name; }

private:
    void _create(size_t size, void const* contents, uint32_t usage);
    uint32_t _target() const;

    Kind _kind;
    gfx::ios::oes20::Name _name = 0;
};

} // namespace gfx::geo
