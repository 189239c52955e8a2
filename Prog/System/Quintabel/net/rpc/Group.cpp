/*
 * Hands out object ids and keeps the slots that map them back to objects. An id is its slot's
 * index plus one; the free ones form a list through `nextFreeId` that ends in 0. Detaching takes
 * the dispatch lock first and the free list lock inside it, so it waits for calls that run under
 * the former.
 */
#include "net/rpc/Group.h"

namespace net::rpc {

Group::Group(uint32_t capacity, Reach reach) : _reach(reach), _slots(mem::defaultPool(), capacity) {
    // Counting down puts id 1 at the head: a capacity of 3 gives 1, 2, 3, 0.
    for (auto id = static_cast<uint32_t>(_slots.size()); id > 0; --id) {
        _slots[id - 1].nextFreeId = std::exchange(_firstFreeId, id);
    }
}

Group::~Group() {
    detachAll();
}

Method const* Group::findCallee(uint32_t objectId, uint32_t methodIndex) const {
    AddressableBase const* const object = getObject(objectId);
    Method const* const method = object ? object->findMethod(methodIndex) : nullptr;
    return method && (_reach == Reach::Process || !method->isLocal()) ? method : nullptr;
}

void Group::detachAll() {
    for (Slot& slot : _slots) {
        if (AddressableBase* const object = slot.object) {
            _removeObject(*object);
        }
    }
}

bool Group::_addObject(AddressableBase& object) {
    thread::ScopedLock lock(_freeListLock);
    if (_firstFreeId == 0) {
        return false;
    }
    Slot& slot = _slots[_firstFreeId - 1];
    object._id = static_cast<int32_t>(std::exchange(_firstFreeId, slot.nextFreeId));
    slot.object = &object;
    object._group = this;
    return true;
}

void Group::_removeObject(AddressableBase& object) {
    thread::ScopedLock dispatch(_dispatchLock);
    if (object.group() != this) {
        return;
    }
    object._group = nullptr;
    auto const id = static_cast<uint32_t>(object._id.exchange(AddressableBase::detachedId));
    Slot& slot = _slots[id - 1];
    slot.object = nullptr;
    onDetached(object, id);

    // The id goes back last, once `onDetached` has dealt with the calls that still name it.
    thread::ScopedLock lock(_freeListLock);
    slot.nextFreeId = std::exchange(_firstFreeId, id);
}

} // namespace net::rpc
