/*
 * Wraps each block of a host pool in bookkeeping and readable fill patterns, and prints the blocks
 * that are still live when the pool is destroyed. An allocation asks the host for a larger block,
 * describes it in a trailer and links its header into a list; a release undoes this before the
 * host gets its block back. The list and the byte counts are shared by all threads and change only
 * under the lock, while the fills and the host calls run outside it. Sizes and positions all come
 * from the same offset helpers, so these must agree with each other.
 */
#include "mem/pools/DebugPool.h"

#include "crt/Output.h"
#include "mem/Align.h"

#include <algorithm>
#include <bit>
#include <cinttypes>
#include <cstring>
#include <string_view>

namespace mem::pools {

// Blocks are aligned to no more than 4 bytes unless the caller asks for it.
#pragma pack(push, 4)

struct DebugPool::Trailer {
    // The size sets where the trailer itself lies, so the header's pointer is the way to find it
    // from a user address.
    size_t size;
    void const* codeAddr;
    uint32_t number;
    uint16_t poolId;
    uint8_t type;
    // Only the exponent is kept, so an alignment must be a power of two: 16 is stored as 4 and
    // comes back as 1 << 4.
    uint8_t alignmentLog2;

    size_t alignment() const { return size_t{1} << alignmentLog2; }
};

// Lies directly before the caller's bytes, so the user address alone leads to it. Padding for
// large alignments therefore goes in front of the header, never behind it.
struct DebugPool::Header {
    Header* older;
    Header* newer;
    // Kept because the distance back to the host's block depends on the alignment and the front
    // guard.
    std::byte* hostBlock;
    Trailer* trailer;

    static Header& of(void* user) { return static_cast<Header*>(user)[-1]; }
    std::byte* user() { return reinterpret_cast<std::byte*>(this + 1); }
    std::byte* end() const { return reinterpret_cast<std::byte*>(trailer + 1); }
};

#pragma pack(pop)

namespace {

constexpr char const* debugPoolClassName = "mem::pools::DebugPool";
// Matches the packing of Header and Trailer, which need 4-byte aligned addresses even when the
// caller asks for less.
constexpr size_t minimumAlignment = 4;

constexpr int newFill = 0xFC;
constexpr int freedFill = 0xFD;
// Both patterns are 16 characters long, so they fill whole rows of a usual hex dump.
constexpr std::string_view guardPattern = "memDbgTstPattern";
constexpr std::string_view deletedPattern = "already_deleted_";

constexpr char const* heavyRule = "================================================================\n";
constexpr char const* lightRule = "----------------------------------------------------------------\n";

// The pattern restarts at `begin`. The loop ends only on meeting `end` exactly, so `end` must not
// lie before `begin`; an empty range writes nothing.
void fillWithPattern(std::byte* begin, void const* end, std::string_view pattern) {
    for (size_t offset = 0; begin + offset != end; ++offset) {
        begin[offset] = static_cast<std::byte>(pattern[offset % pattern.size()]);
    }
}

char const* typeName(unsigned type) {
    static constexpr char const* names[] = {
        "SCALAR",       "ARRAY",       "MALLOC",          "MALLOC_ALIGN",          "LL_MEMORY",
        "BUFFER_POOLS", "FIXED_POOLS", "PRIVATIZE_POOLS", "MALLOC_LL_REPLACEMENT", "TRACKING_POOLS"};
    // The names are indexed from AT_SCALAR, so their order must follow the enumeration.
    return type >= AT_SCALAR && type <= AT_TRACKING_POOLS ? names[type - AT_SCALAR] : "<unknown>";
}

} // namespace

DebugPool::DebugPool(PoolPtr const& host, char const* name, size_t frontGuard, size_t backGuard)
    : WrappingPool(host, debugPoolClassName, name),
      _frontGuard(frontGuard),
      _backGuard(alignUp(backGuard, minimumAlignment)) {
    // With 8-byte pointers this is 32 + 24 = 56 against 64, and with 4-byte pointers 16 + 16 = 32
    // against 32, so a new field can break it.
    static_assert(sizeof(Header) + sizeof(Trailer) <= overheadPerBlock);
}

DebugPool::~DebugPool() {
    reportLeaks();
}

DebugPool* DebugPool::cast(Pool& pool) {
    // Compares the text of the name, so the downcast relies on no other class using the same one.
    return std::strcmp(pool.className(), debugPoolClassName) == 0 ? static_cast<DebugPool*>(&pool) : nullptr;
}

void* DebugPool::alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    // The host must align to at least 4 even for smaller requests, because the header and trailer
    // are placed relative to its block.
    void* const hostBlock =
        host()->alloc(_hostSize(size, alignment), std::max(alignment, minimumAlignment), codeAddr, type);
    if (!hostBlock) {
        return nullptr;
    }
    std::byte* const user =
        _enlist(static_cast<std::byte*>(hostBlock), _describe(size, alignment, codeAddr, type));
    // Fills exactly `size` bytes, so the guard that starts right behind them stays intact.
    return std::memset(user, newFill, size);
}

// Resizes through the host when the caller's bytes keep their offset, and otherwise allocates,
// copies and frees. `block` must be a live block of this pool, as its header is read at once. On
// failure the old block stays valid and listed.
void* DebugPool::realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    // A copy, not a reference: _retire overwrites the trailer, and the failure path needs it to
    // restore the block.
    Trailer const old = *Header::of(block).trailer;
    // Different alignments can share an offset. With 8-byte pointers and no front guard, 8 and 32
    // both give 32, while 64 gives 64 and forces a move.
    if (_userOffset(alignment) != _userOffset(old.alignment())) {
        // The host would keep the bytes at an offset that no longer suits the alignment.
        void* const moved = alloc(size, alignment, codeAddr, type);
        if (moved) {
            std::memcpy(moved, block, std::min(size, size_t{old.size}));
            free(block, codeAddr, type);
        }
        return moved;
    }

    // Unlinked before the host call, since the host may move or release the memory while another
    // thread walks the list.
    std::byte* const hostBlock = _retire(static_cast<std::byte*>(block));
    void* const moved = host()->realloc(hostBlock, _hostSize(size, alignment),
                                        std::max(alignment, minimumAlignment), codeAddr, type);
    if (!moved) {
        // The old description brings back the size and allocation number, but the block is now the
        // newest in the list.
        _enlist(hostBlock, old);
        return nullptr;
    }
    return _enlist(static_cast<std::byte*>(moved), _describe(size, alignment, codeAddr, type));
}

void DebugPool::free(void* block, void const* codeAddr, unsigned type) {
    // Must come before _retire, which overwrites the trailer that holds the size.
    std::memset(block, freedFill, Header::of(block).trailer->size);
    host()->free(_retire(static_cast<std::byte*>(block)), codeAddr, type);
}

void DebugPool::reportLeaks() const {
    using crt::detail::output;
    // Held for the whole walk, so that no listed header can be retired and given back to the host
    // meanwhile.
    thread::ScopedLock const lock(_lock);
    if (!_newest) {
        output("No memory leaks found in pool '%s'\n", getName());
        return;
    }
    output("%s= MEMORY LEAKS FOUND IN POOL '%s':\n", heavyRule, getName());
    output("use an instruction address resolver to explore details\n");
    output("   codeAddr |   userAddr |   userSize | allocNumber | type \n");
    output("%s", lightRule);
    size_t count = 0;
    size_t totalSize = 0;
    for (Header* header = _newest; header; header = header->older) {
        Trailer const& trailer = *header->trailer;
        output(" 0x%08" PRIxPTR " | 0x%08" PRIxPTR " | %10zu | %11u | %d (%s) \n",
               reinterpret_cast<uintptr_t>(trailer.codeAddr), reinterpret_cast<uintptr_t>(header->user()),
               trailer.size, trailer.number, trailer.type, typeName(trailer.type));
        ++count;
        // Adds only what callers asked for, unlike _bytesInUse: with 8-byte pointers and no back
        // guard, a 10-byte block adds 10 here and 36 there.
        totalSize += trailer.size;
    }
    output("%s", lightRule);
    output("total count: %zu | total user size: %zu\n", count, totalSize);
    output("%s", heavyRule);
}

size_t DebugPool::getBytesInUse() const {
    thread::ScopedLock const lock(_lock);
    return _bytesInUse;
}

size_t DebugPool::getPeakBytesInUse() const {
    thread::ScopedLock const lock(_lock);
    return _peakBytesInUse;
}

// Distance from the host's block to the caller's bytes. A front guard of 20 with a 32-byte header
// and alignment 16 gives 52, rounded up to 64, so 32 guard bytes precede the header.
size_t DebugPool::_userOffset(size_t alignment) const {
    return alignUp(_frontGuard + sizeof(Header), std::max(alignment, minimumAlignment));
}

// Counted from the caller's bytes. The size is rounded up to 4 and the back guard already is a
// multiple of 4, which keeps the trailer aligned.
size_t DebugPool::_trailerOffset(size_t size) const {
    return addSizes(paddedSize(size, minimumAlignment), _backGuard);
}

// For 10 bytes at alignment 16, without guards and with 8-byte pointers: 32 to the user bytes, 12
// to the trailer and 24 for it, 68 in all.
size_t DebugPool::_hostSize(size_t size, size_t alignment) const {
    return addSizes(_userOffset(alignment) + sizeof(Trailer), _trailerOffset(size));
}

DebugPool::Trailer DebugPool::_describe(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    return {.size = size,
            .codeAddr = codeAddr,
            .number = _allocationCounter++,
            .poolId = static_cast<uint16_t>(getId()),
            .type = static_cast<uint8_t>(type & allocationTypeMask),
            .alignmentLog2 = static_cast<uint8_t>(std::countr_zero(alignment))};
}

std::byte* DebugPool::_enlist(std::byte* hostBlock, Trailer const& trailer) {
    std::byte* const user = hostBlock + _userOffset(trailer.alignment());
    Header& header = Header::of(user);
    header.hostBlock = hostBlock;
    header.trailer = reinterpret_cast<Trailer*>(user + _trailerOffset(trailer.size));
    *header.trailer = trailer;
    // Ends at the header, which is already filled in. Any alignment padding is covered along with
    // the front guard.
    fillWithPattern(hostBlock, &header, guardPattern);
    // Starts at the exact requested size, so the rounding bytes belong to the guard as well.
    fillWithPattern(user + trailer.size, header.trailer, guardPattern);

    thread::ScopedLock const lock(_lock);
    // Runs from the caller's bytes to the end of the trailer; _retire must subtract the same span.
    _bytesInUse += static_cast<size_t>(header.end() - user);
    _peakBytesInUse = std::max(_peakBytesInUse, _bytesInUse);
    header.newer = nullptr;
    header.older = _newest;
    if (_newest) {
        _newest->newer = &header;
    }
    _newest = &header;
    return user;
}

std::byte* DebugPool::_retire(std::byte* user) {
    Header& header = Header::of(user);
    // These values are copied out first because the fills below wipe the header and the trailer.
    std::byte* const hostBlock = header.hostBlock;
    std::byte* const end = header.end();
    size_t const size = header.trailer->size;
    {
        thread::ScopedLock const lock(_lock);
        _bytesInUse -= static_cast<size_t>(end - user);
        if (header.older) {
            header.older->newer = header.newer;
        }
        if (header.newer) {
            // No newer neighbour means that this block was the head of the list.
            header.newer->older = header.older;
        } else {
            _newest = header.older;
        }
    }
    // Only after unlinking, since a concurrent report could still follow this header until then.
    fillWithPattern(hostBlock, user, deletedPattern);
    fillWithPattern(user + size, end, deletedPattern);
    return hostBlock;
}

} // namespace mem::pools
