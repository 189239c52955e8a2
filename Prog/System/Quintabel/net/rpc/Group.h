#pragma once

#include "mem/PoolArray.h"
#include "net/rpc/Method.h"
#include "thread/CriticalSection.h"

namespace net::rpc {

/// Numbers a fixed amount of objects and decides what becomes of the calls made to them: it may queue them,
/// run them, send them or store them. Objects may come and go on any thread; those still attached when the
/// group ends are detached. Nobody may be posting at that moment.
class Group {
public:
    /// How far the bytes of a call travel.
    enum class Reach {
        Process, ///< the group must `invoke` or `discard` every call, since it may hold references
        Outside, ///< over a link or into a file; methods that take addresses are refused both ways
    };

    /// The most that `beginCall` may write.
    static constexpr size_t maxHeaderSize = 32;

    explicit Group(uint32_t capacity, Reach reach = Reach::Outside);
    Group(Group const&) = delete;
    Group& operator=(Group const&) = delete;
    virtual ~Group();

    Reach reach() const { return _reach; }

    /// Null for anything but the id of an attached object.
    AddressableBase* getObject(uint32_t id) const {
        return id - 1 < _slots.size() ? _slots[id - 1].object.load(std::memory_order_acquire) : nullptr;
    }

    /// Called on the posting thread before the arguments are written.
    virtual void beginCall(Method const&, StreamBoth&) {}

    /// Called on the posting thread with the finished call, whose bytes last only until this returns.
    virtual void endCall(Method const& method, StreamBoth& stream) = 0;

protected:
    /// The method that a call names; null when there is none, or when it is beyond this group's reach.
    Method const* findCallee(uint32_t objectId, uint32_t methodIndex) const;

    /// Hold this from looking a method up until it has returned, and its object can't be detached meanwhile.
    thread::CriticalSection& dispatchLock() { return _dispatchLock; }

    /// Called under the dispatch lock, before `id` can be given to another object.
    virtual void onDetached(AddressableBase const&, uint32_t /*id*/) {}

    /// For the destructor of a group that overrides `onDetached`.
    void detachAll();

private:
    friend class AddressableBase;

    struct Slot {
        std::atomic<AddressableBase*> object = nullptr;
        uint32_t nextFreeId = 0;
    };

    bool _addObject(AddressableBase& object);
    void _removeObject(AddressableBase& object);

    Reach _reach;
    mem::PoolArray<Slot> _slots;
    thread::CriticalSection _dispatchLock;
    thread::CriticalSection _freeListLock;
    uint32_t _firstFreeId = 0; ///< 0 when the group is full
};

} // namespace net::rpc
