/*
 * Stores posted calls as entries in one buffer and runs them later on the draining thread.
 * `endCall` copies a call into an entry on `_posted` under the queue lock; `processCalls` moves
 * that list to `_taken` and runs it under the dispatch lock, until nothing is left. Buffer space
 * is not given back entry by entry: `_used` grows until a drain finds both lists empty, then drops
 * to 0. Detaching an object cancels its entries in both lists and gives back the references they
 * hold.
 */
#include "net/rpc/groups/DeferredDirectCall.h"

#include "net/rpc/LogChannel.h"

#include <functional>

namespace net::rpc::groups {

/// Entries follow one another without padding, each with its arguments behind it.
struct [[gnu::packed]] DeferredDirectCall::Entry {
    static constexpr uint32_t cancelledId = 0;

    Entry* next;
    uint32_t length;
    uint32_t objectId;
    uint32_t methodIndex;

    std::byte* arguments() { return reinterpret_cast<std::byte*>(this + 1); }
    StreamBoth reader() { return StreamBoth::reader(cstl::Bytes(arguments(), length)); }
};

void DeferredDirectCall::EntryList::append(EntryList other) {
    if (!other.first) {
        return;
    }
    if (first) {
        last->next = other.first;
    } else {
        first = other.first;
    }
    last = other.last;
}

DeferredDirectCall::Entry* DeferredDirectCall::EntryList::popFront() {
    Entry* const entry = first;
    // Only `first` tells whether the list is empty; `last` is stale after the final pop, until
    // `append` sets it again.
    if (entry) {
        first = entry->next;
    }
    return entry;
}

DeferredDirectCall::NoWaitScope::NoWaitScope(DeferredDirectCall& group) : _group(group) {
    thread::ScopedLock lock(_group._queueLock);
    // A count and not a flag, since scopes may overlap.
    ++_group._noWaitScopes;
    _group._changed.signalAll();
}

DeferredDirectCall::NoWaitScope::~NoWaitScope() {
    thread::ScopedLock lock(_group._queueLock);
    --_group._noWaitScopes;
}

DeferredDirectCall::DeferredDirectCall(uint32_t capacity, std::span<std::byte> buffer)
    : Group(capacity, Reach::Process), _buffer(buffer), _drainingThread(thread::getCurrentThreadId()) {
    static_assert(sizeof(Entry) == entryHeaderSize);
}

DeferredDirectCall::~DeferredDirectCall() {
    // In Group's own destructor this would come too late, as `onDetached` no longer reaches the
    // override there.
    detachAll();
    // Every call is cancelled by now, so this only frees the entries.
    processCalls();
}

void DeferredDirectCall::endCall(Method const& method, StreamBoth& stream) {
    // BoundMethod has already retained the arguments, so a refused call must be discarded or its
    // references would leak.
    if (!_post(method, stream.written())) {
        StreamBoth arguments = StreamBoth::reader(stream.written());
        method.discard(arguments);
    }
}

bool DeferredDirectCall::_post(Method const& method, cstl::Bytes arguments) {
    // With 64-bit pointers the header takes 8 + 3 * 4 = 20 bytes, so 12 bytes of arguments make an
    // entry of 32.
    size_t const size = entryHeaderSize + arguments.size();
    if (size > _buffer.size()) {
        OVS_LOG_ERROR(logChannel) << "call queue overflow, dropping a call of " << method.name();
        return false;
    }

    thread::ScopedLock lock(_queueLock);
    // The wait gives up the lock, so the object may be detached meanwhile; its id must be read
    // afterwards.
    _waitForRoom(size);

    // Read under the lock: either we see the detachment, or onDetached sees our entry.
    int32_t const id = method.owner().id();
    if (id == AddressableBase::detachedId || method.owner().group() != this) {
        return false;
    }
    std::byte* const place = _reserve(size);
    if (!place) {
        return false;
    }
    auto* const entry = ::new (place)
        Entry{nullptr, static_cast<uint32_t>(arguments.size()), static_cast<uint32_t>(id), method.index()};
    std::ranges::copy(arguments, entry->arguments());

    // `waitForCalls` only needs to hear of the first entry in an empty list.
    bool const wasEmpty = !_posted.first;
    _posted.append({entry, entry});
    if (wasEmpty && _waiterCount > 0) {
        _changed.signalAll();
    }
    return true;
}

void DeferredDirectCall::_waitForRoom(size_t size) {
    auto const mayGoOn = [&] { return size <= _buffer.size() - _used || _noWaitScopes > 0; };
    if (mayGoOn() || _drainingThread == thread::getCurrentThreadId()) {
        return;
    }
    ++_waiterCount;
    // The result doesn't matter: if there is still no room, `_reserve` turns to the pool.
    _changed.waitFor(_queueLock, maxWaitMs, mayGoOn);
    --_waiterCount;
}

std::byte* DeferredDirectCall::_reserve(size_t size) {
    // With 40 of 1000 bytes left, an entry of 50 goes to the pool and a following one of 40 still
    // fits the buffer. The links, not the addresses, keep the order.
    if (size > _buffer.size() - _used) {
        return mem::allocateArray<std::byte>(mem::defaultPool(), size);
    }
    return _buffer.data() + std::exchange(_used, _used + size);
}

void DeferredDirectCall::processCalls() {
    // This also turns away a method that calls `processCalls` while the drain is running it.
    if (_isDraining.exchange(true, std::memory_order_acquire)) {
        return;
    }
    // The value stays after the drain, so this thread doesn't wait for room between drains either.
    _drainingThread.store(thread::getCurrentThreadId(), std::memory_order_relaxed);
    {
        thread::ScopedLock lock(dispatchLock());
        while (_takePosted()) {
            // An entry is unlinked before it runs, so a method that detaches an object makes
            // `onDetached` walk only the calls still to come.
            while (Entry* const entry = _taken.popFront()) {
                _run(*entry);
            }
        }
    }
    _isDraining.store(false, std::memory_order_release);
}

bool DeferredDirectCall::_takePosted() {
    thread::ScopedLock lock(_queueLock);
    _taken.append(std::exchange(_posted, {}));
    if (_taken.first) {
        return true;
    }
    // Both lists are empty and the last entry has run, so no byte of the buffer is in use.
    _used = 0;
    if (_waiterCount > 0) {
        _changed.signalAll();
    }
    return false;
}

void DeferredDirectCall::_run(Entry& entry) {
    // A cancelled entry has object id 0, for which `findCallee` gives null, so only its memory is
    // dealt with.
    if (Method const* const method = findCallee(entry.objectId, entry.methodIndex)) {
        StreamBoth arguments = entry.reader();
        if (!method->invoke(arguments)) {
            OVS_LOG_ERROR(logChannel) << "malformed arguments, dropping a call of " << method->name();
        }
    }
    auto* const place = reinterpret_cast<std::byte*>(&entry);
    // Only entries outside the buffer came from the pool. `std::less` orders unrelated pointers,
    // which the built-in operator doesn't promise.
    if (std::less()(place, _buffer.data()) || !std::less()(place, _buffer.data() + _buffer.size())) {
        mem::freeArray(mem::defaultPool(), place);
    }
}

bool DeferredDirectCall::waitForCalls(uint32_t milliseconds) {
    thread::ScopedLock lock(_queueLock);
    ++_waiterCount;
    bool const hasCalls = _changed.waitFor(_queueLock, milliseconds, [this] { return _posted.first; });
    --_waiterCount;
    return hasCalls;
}

void DeferredDirectCall::onDetached(AddressableBase const& object, uint32_t id) {
    // The id may be given out again at once, so the object's calls must not stay in the queue under it.
    auto const cancelFrom = [&](Entry* first, Entry const* last) {
        // The walk ends at `last` without reading its link, which a poster may be writing at that
        // moment.
        for (Entry* entry = first; entry; entry = entry == last ? nullptr : entry->next) {
            if (entry->objectId == id) {
                entry->objectId = Entry::cancelledId;
                StreamBoth arguments = entry->reader();
                object.findMethod(entry->methodIndex)->discard(arguments);
            }
        }
    };
    EntryList posted;
    {
        // The lock covers only the copying of the ends, because a discard may drop the last
        // reference to an object and run its destructor.
        thread::ScopedLock lock(_queueLock);
        posted = _posted;
    }
    // Posters only touch the link of the last entry, and the dispatch lock keeps drains out.
    cancelFrom(_taken.first, _taken.last);
    cancelFrom(posted.first, posted.last);
}

} // namespace net::rpc::groups
