/*
 * Serves blocks from a single buffer and keeps all bookkeeping inside it, as headers linked by
 * offsets. `alloc` takes the first free block that fits and has `_carve` cut it up, while `free`
 * and `_resizeInPlace` absorb free neighbours. Leftover room behind a busy block goes through
 * `_endBusyBlock`, which makes it a free block or slack. The private helpers take no lock
 * themselves, so `alloc`, `realloc` and `free` hold it around them. Headers lie in poisoned
 * memory, hence their `Unchecked` fields.
 */
#include "mem/pools/BufferPool.h"

#include "mem/Poison.h"
#include "ovs/Fatal.h"
#include "thread/CriticalSection.h"
#include "trace/Profile.h"

#include <algorithm>
#include <cstring>

// The buffer is one chain of blocks in address order:
//
//     list head | first sentinel | blocks ... | end sentinel
//
// The sentinels are busy and empty, so every real block has two neighbours. Free blocks are never adjacent,
// and form a circular list through the list head.
namespace mem::pools {

struct BufferPool::Header {
    Unchecked<Offset> previous;
    Unchecked<Offset> next;
    Unchecked<Offset> previousFree; ///< `none` marks a busy block
    union {
        Unchecked<Offset> nextFree; ///< of a free block
        Unchecked<Offset> usedEnd;  ///< of a busy block; the rest up to `next` is slack
    };
};

namespace {

constexpr uint32_t headerSize = 16;
constexpr size_t granularity = 4;
constexpr uint32_t none = 0xFFFFFFFF;
constexpr uint32_t listHead = 0;
constexpr uint32_t firstSentinel = headerSize;

// An aligned buffer of 80 bytes puts the end sentinel at 64. One that starts a byte past a
// multiple of 4 loses 3 bytes, and the sentinel lands at 60. Capping the size at `none` keeps
// every offset in the chain below that marker.
uint32_t endSentinelOffset(std::byte* buffer, size_t size) {
    OVS_ASSERT(size >= BufferPool::minimumSize());
    size_t const usable = size - static_cast<size_t>(alignUp(buffer, granularity) - buffer);
    return static_cast<uint32_t>(alignDown(std::min<size_t>(usable, none) - headerSize, granularity));
}

} // namespace

inline BufferPool::Header& BufferPool::_at(Offset block) const {
    static_assert(sizeof(Header) == headerSize);
    return *reinterpret_cast<Header*>(_base + block);
}

inline BufferPool::Offset BufferPool::_offsetOf(void const* address) const {
    return static_cast<Offset>(static_cast<std::byte const*>(address) - _base);
}

inline bool BufferPool::_isFree(Offset block) const {
    return _at(block).previousFree != none;
}

inline void BufferPool::_chain(Offset before, Offset after) {
    _at(before).next = after;
    _at(after).previous = before;
}

inline void BufferPool::_listAfter(Offset listed, Offset block) {
    Offset const following = _at(listed).nextFree;
    _at(block).previousFree = listed;
    _at(block).nextFree = following;
    _at(listed).nextFree = block;
    _at(following).previousFree = block;
}

// The returned predecessor lets a block that replaces this one take over its place in the list.
// The block's own header is left as it was, and `free` still reads `next` from it.
inline BufferPool::Offset BufferPool::_unlist(Offset block) {
    Offset const before = _at(block).previousFree;
    Offset const after = _at(block).nextFree;
    _at(before).nextFree = after;
    _at(after).previousFree = before;
    return before;
}

// The block at `limit` must be busy, or two free blocks could become adjacent. With the used part
// ending at 68, a limit of 84 leaves just 16 bytes, a header without room, so they stay slack. A
// limit of 88 makes a free block at 68 with 4 usable bytes.
inline void BufferPool::_endBusyBlock(Offset busy, Offset limit, Offset listPlace) {
    Offset const tail = _at(busy).usedEnd;
    if (limit - tail > headerSize) {
        _chain(busy, tail);
        _chain(tail, limit);
        _listAfter(listPlace, tail);
    } else {
        _chain(busy, limit);
    }
}

inline void BufferPool::_carve(Offset block, Offset user, size_t size) {
    // All links of the free block are read before anything is written, because with a small gap
    // the new header overlaps the old one.
    Offset const limit = _at(block).next;
    Offset const busy = user - headerSize;

    // A gap left by the alignment stays a free block when it can hold one, or else becomes its neighbour's
    // slack.
    bool const gapStaysFree = busy - block > headerSize;
    Offset const before = gapStaysFree ? block : Offset(_at(block).previous);
    Offset const listPlace = gapStaysFree ? block : _unlist(block);

    _chain(before, busy);
    _at(busy).previousFree = none;
    _at(busy).usedEnd = user + static_cast<Offset>(alignUp(size, granularity));
    _endBusyBlock(busy, limit, listPlace);
}

BufferPool::BufferPool(void* buffer, size_t size, thread::CriticalSection* lock, char const* name)
    : Pool(name),
      _lock(lock),
      _base(alignUp(static_cast<std::byte*>(buffer), granularity)),
      _endBlock(endSentinelOffset(static_cast<std::byte*>(buffer), size)) {
    tq::profile::onPoolCreated(getId(), 0, buffer, size, className(), getName());
    poison(_base, _endBlock + headerSize);

    _at(listHead).previousFree = listHead;
    _at(listHead).nextFree = listHead;
    for (Offset const sentinel : {firstSentinel, _endBlock}) {
        _at(sentinel).previousFree = none;
        _at(sentinel).usedEnd = sentinel + headerSize;
    }
    // Turns everything between the sentinels into the first free block, at offset 32. It reads the
    // sentinel's `usedEnd`, which must be set by now.
    _endBusyBlock(firstSentinel, _endBlock, listHead);
}

BufferPool::~BufferPool() {
    unpoison(_base, _endBlock + headerSize);
    tq::profile::onPoolDestroyed(getId());
}

void* BufferPool::alloc(size_t size, size_t alignment, void const*, unsigned) {
    thread::ScopedLock const lock(_lock);
    for (Offset block = _at(listHead).nextFree; block != listHead; block = _at(block).nextFree) {
        Offset const start = block + headerSize;
        size_t const room = _at(block).next - start;
        // The distance up to the next multiple of the alignment, a power of two. An address ending
        // in 0x30 needs 16 more bytes for alignment 64.
        size_t const gap = -reinterpret_cast<uintptr_t>(_base + start) & (alignment - 1);
        // Comparing in two steps avoids the sum of size and gap, which could wrap for a huge
        // request.
        if (size <= room && gap <= room - size) {
            Offset const user = start + static_cast<Offset>(gap);
            _carve(block, user, size);
            unpoison(_base + user, size);
            return _base + user;
        }
    }
    return nullptr;
}

void* BufferPool::realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    size_t oldSize = 0;
    {
        thread::ScopedLock const lock(_lock);
        Offset const user = _offsetOf(block);
        oldSize = _at(user - headerSize).usedEnd - user;
        // Even a smaller size has to move when the block's address does not meet the new
        // alignment.
        if (alignUp(_base + user, alignment) == block && _resizeInPlace(user - headerSize, size)) {
            poison(block, oldSize);
            unpoison(block, size);
            return block;
        }
        // Only the rounded size is known, so the copy takes the padding along.
        unpoison(block, oldSize);
    }
    void* const moved = alloc(size, alignment, codeAddr, type);
    // The old block remains allocated with its contents intact.
    if (!moved) {
        _logExhaustion(size);
        return nullptr;
    }
    std::memcpy(moved, block, std::min(oldSize, size));
    free(block, codeAddr, type);
    return moved;
}

bool BufferPool::_resizeInPlace(Offset block, size_t size) {
    Offset const user = block + headerSize;
    Offset const next = _at(block).next;
    bool const nextIsFree = _isFree(next);
    // One step is enough, since the block after a free one is busy. The limit also takes in the
    // block's own slack: with user data at 48 and the next block at 84, it can grow to 36 bytes.
    Offset const limit = nextIsFree ? Offset(_at(next).next) : next;
    if (size > limit - user) {
        return false;
    }
    // Must precede `_endBusyBlock`, whose new header may overwrite the links of the absorbed
    // block.
    Offset const listPlace = nextIsFree ? _unlist(next) : listHead;
    _at(block).usedEnd = user + static_cast<Offset>(alignUp(size, granularity));
    _endBusyBlock(block, limit, listPlace);
    return true;
}

void BufferPool::free(void* block, void const*, unsigned) {
    thread::ScopedLock const lock(_lock);
    Offset const user = _offsetOf(block);
    Header const& header = _at(user - headerSize);
    Offset const previous = header.previous;
    Offset limit = header.next;
    poison(block, limit - user);

    Offset listPlace = listHead;
    if (_isFree(limit)) {
        listPlace = _unlist(limit);
        limit = _at(limit).next;
    }
    if (_isFree(previous)) {
        // The free block in front simply grows and keeps its place in the list.
        _chain(previous, limit);
    } else {
        // The new free block starts where the previous block's used part ends, so slack left there
        // by an alignment gap is recovered too. If that part ends at 68 and the freed header is at
        // 80, the free block begins at 68.
        _endBusyBlock(previous, limit, listPlace);
    }
}

size_t BufferPool::getUsedSize() const {
    thread::ScopedLock const lock(_lock);
    size_t used = 0;
    for (Offset block = firstSentinel; block != _endBlock; block = _at(block).next) {
        if (!_isFree(block)) {
            // Counts sizes rounded up to 4. The first sentinel adds 0.
            used += _at(block).usedEnd - (block + headerSize);
        }
    }
    return used;
}

// The sum may be spread over several blocks, so a single request of this size can still fail.
size_t BufferPool::getFreeSize() const {
    thread::ScopedLock const lock(_lock);
    size_t available = 0;
    for (Offset block = _at(listHead).nextFree; block != listHead; block = _at(block).nextFree) {
        available += _at(block).next - (block + headerSize);
    }
    return available;
}

size_t BufferPool::getTotalSize() const {
    // Held across both walks so that they see the same state. Each takes the lock again, so it
    // must allow nesting within a thread.
    thread::ScopedLock const lock(_lock);
    return getUsedSize() + getFreeSize();
}

} // namespace mem::pools
