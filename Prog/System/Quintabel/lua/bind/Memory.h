#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "lua/bind/Arguments.h"

#include <cstddef>
#include <span>

namespace lua::bind {

/// A parameter that takes an address from a script, together with the room behind it: the size of a full
/// userdata, or the rest of a `KnownBlock`. Any other address has no room.
struct Memory {
    static Memory readFrom(Arguments& arguments, int position);
    static Memory at(lua_State* state, int index);

    /// Whether exactly `count` bytes may be read.
    bool holds(int count) const { return count >= 0 && static_cast<size_t>(count) <= size; }

    /// The first `count` bytes, or as many as there are; none for a negative count.
    std::span<std::byte const> readable(int count) const;

    /// The same for writing. A full userdata gives none: its bytes are Lua's or a handle's.
    std::span<std::byte> writable(int count) const;

    std::byte* data = nullptr;
    size_t size = 0;
    bool isUserdata = false;
};

/// Announces a block whose address scripts can get; `Memory` lets them reach no others. When it ends it
/// reports the block destroyed, for whatever scripts have pointed into it. UI thread only.
class KnownBlock : public cstl::ExclusiveBidirectionalList<KnownBlock>::Item {
public:
    explicit KnownBlock(std::span<std::byte const> bytes);
    KnownBlock(KnownBlock const&) = delete;
    KnownBlock& operator=(KnownBlock const&) = delete;
    ~KnownBlock();

    /// The bytes from `address` to the end of its block; 0 outside all blocks.
    static size_t roomAt(void const* address);

private:
    std::span<std::byte const> _bytes;
};

} // namespace lua::bind
