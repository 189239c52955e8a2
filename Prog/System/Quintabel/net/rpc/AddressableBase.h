#pragma once

#include <atomic>
#include <cstdint>

namespace net::rpc {

class Group;
class Method;

/// What a group knows of an object whose methods can be called through it. Derive from Addressable.
///
/// Attaching and detaching may happen on any thread. An object that is called on one thread and destroyed on
/// another calls detach() first thing in its destructor.
class AddressableBase {
public:
    static constexpr int32_t detachedId = -1;

    AddressableBase(AddressableBase const&) = delete;
    AddressableBase& operator=(AddressableBase const&) = delete;

    /// Leaves the present group first. False, with an error in the log, when the group is full or unknown.
    bool attach(Group* group);
    bool attach(char const* groupName);

    /// Once this has returned no call reaches the object: queued ones are dropped, and one that is running on
    /// another thread has ended.
    void detach();

    /// Null while detached.
    Group* group() const { return _group.load(std::memory_order_acquire); }

    /// The object's number in its group, from 1.
    int32_t id() const { return _id.load(std::memory_order_acquire); }

    /// A digest of the methods' names and order, by which peers tell that they mean the same class.
    uint32_t signature() const { return _signature; }

    uint32_t methodCount() const { return _methodCount; }
    Method* findMethod(uint32_t index) const;

protected:
    AddressableBase() = default;
    ~AddressableBase() { detach(); }

private:
    friend class Group;
    friend class Method;

    std::atomic<Group*> _group = nullptr;
    std::atomic<int32_t> _id = detachedId;
    Method* _lastMethod = nullptr;
    uint32_t _methodCount = 0;
    uint32_t _signature = 0;
};

} // namespace net::rpc
