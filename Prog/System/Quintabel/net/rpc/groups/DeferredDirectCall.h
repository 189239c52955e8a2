#pragma once

#include "net/rpc/Group.h"
#include "thread/Condition.h"
#include "thread/Thread.h"

namespace net::rpc::groups {

/// Queues calls from any thread, without allocating, until its owner runs them in the order of their posting.
///
/// A poster that finds the buffer full waits for the end of the next drain. The draining thread can't wait
/// for itself, so its surplus calls are kept in the default pool; so is the call of a poster that has waited
/// for `maxWaitMs`, because the owner may be waiting for that very thread. No call is lost or reordered.
class DeferredDirectCall : public Group {
public:
    /// What a queued call takes in the buffer besides its arguments.
    static constexpr size_t entryHeaderSize = sizeof(void*) + 3 * sizeof(uint32_t);
    static constexpr uint32_t maxWaitMs = 2000;

    /// While one lives, posters don't wait for room, and those that were waiting go on. For a thread that is
    /// about to wait for a poster, or that posts under a lock which the draining thread may want.
    class [[nodiscard]] NoWaitScope {
    public:
        explicit NoWaitScope(DeferredDirectCall& group);
        NoWaitScope(NoWaitScope const&) = delete;
        NoWaitScope& operator=(NoWaitScope const&) = delete;
        ~NoWaitScope();

    private:
        DeferredDirectCall& _group;
    };

    /// `buffer` must outlive the group. Until the first drain, the constructing thread counts as the draining
    /// one.
    DeferredDirectCall(uint32_t capacity, std::span<std::byte> buffer);

    /// Drops the calls that are still queued.
    ~DeferredDirectCall() override;

    /// Queues the call. One that is larger than the whole buffer is logged and dropped.
    void endCall(Method const& method, StreamBoth& stream) override;

    /// Runs the queued calls, and those posted meanwhile. Returns at once while another drain is running.
    void processCalls();

    /// Waits until a call is queued; false when the time ran out first.
    bool waitForCalls(uint32_t milliseconds);

protected:
    void onDetached(AddressableBase const& object, uint32_t id) override;

private:
    struct Entry;

    struct EntryList {
        Entry* first = nullptr;
        Entry* last = nullptr;

        void append(EntryList other);
        Entry* popFront();
    };

    bool _post(Method const& method, cstl::Bytes arguments);
    void _waitForRoom(size_t size);
    std::byte* _reserve(size_t size);

    /// Moves the posted calls to `_taken`. When there are none anywhere, frees the buffer and gives false.
    bool _takePosted();
    void _run(Entry& entry);

    std::span<std::byte> const _buffer;
    std::atomic<bool> _isDraining = false;
    std::atomic<thread::ThreadId> _drainingThread;

    /// Guards the next five; never held while a method or a destructor runs.
    thread::CriticalSection _queueLock;
    thread::Condition _changed;
    EntryList _posted;
    size_t _used = 0;
    uint32_t _waiterCount = 0;
    uint32_t _noWaitScopes = 0;

    /// Older than everything in `_posted`. Guarded by the dispatch lock.
    EntryList _taken;
};

} // namespace net::rpc::groups
