/*
 * Works out how many bytes lie behind an address from a script, using Lua's length for full
 * userdata and the list of live blocks for other addresses.
 */
#include "lua/bind/Memory.h"

#include <algorithm>

namespace lua::bind {
namespace {

cstl::ExclusiveBidirectionalList<KnownBlock> knownBlocks;

} // namespace

Memory Memory::readFrom(Arguments& arguments, int position) {
    return at(arguments.state(), arguments.indexOf(position));
}

Memory Memory::at(lua_State* state, int index) {
    auto* const data = static_cast<std::byte*>(lua_touserdata(state, index));
    if (lua_type(state, index) == LUA_TUSERDATA) {
        return {data, lua_objlen(state, index), true};
    }
    return {data, KnownBlock::roomAt(data), false};
}

std::span<std::byte const> Memory::readable(int count) const {
    // Negative counts become 0 before the cast, which would make them huge; with size 8, count 12
    // gives 8 bytes.
    return {data, std::min(static_cast<size_t>(std::max(count, 0)), size)};
}

std::span<std::byte> Memory::writable(int count) const {
    return {data, isUserdata ? 0 : readable(count).size()};
}

KnownBlock::KnownBlock(std::span<std::byte const> bytes) : _bytes(bytes) {
    knownBlocks.push_back(*this);
}

KnownBlock::~KnownBlock() {
    knownBlocks.erase(*this);
    // An empty block has an address too.
    cstl::notifyDestroyed(_bytes.data(), std::max<size_t>(_bytes.size(), 1));
}

size_t KnownBlock::roomAt(void const* address) {
    for (KnownBlock const& block : knownBlocks) {
        // Unsigned subtraction wraps for addresses before the block, so one comparison checks both
        // ends. For 16 bytes at 100, address 104 leaves 12, while 96 and 116 both fail.
        uintptr_t const offset =
            reinterpret_cast<uintptr_t>(address) - reinterpret_cast<uintptr_t>(block._bytes.data());
        if (offset < block._bytes.size()) {
            return block._bytes.size() - offset;
        }
    }
    return 0;
}

} // namespace lua::bind
