/*
 * Moves an object in and out of a group, which does the bookkeeping itself, and finds the object's
 * methods by number.
 */
#include "net/rpc/AddressableBase.h"

#include "net/rpc/Group.h"
#include "net/rpc/LogChannel.h"
#include "net/rpc/Manager.h"
#include "net/rpc/Method.h"

namespace net::rpc {

bool AddressableBase::attach(Group* group) {
    // Comes before the checks, so a null or full group leaves the object detached.
    detach();
    if (!group || !group->_addObject(*this)) {
        OVS_LOG_ERROR(logChannel) << "cannot attach an object: the group is " << (group ? "full" : "missing");
        return false;
    }
    return true;
}

bool AddressableBase::attach(char const* groupName) {
    Manager const* const manager = Manager::instance();
    Group* const group = manager ? manager->findGroup(groupName) : nullptr;
    if (!group) {
        OVS_LOG_ERROR(logChannel) << "cannot attach an object: no group is named " << groupName;
        return false;
    }
    return attach(group);
}

void AddressableBase::detach() {
    if (Group* const current = group()) {
        current->_removeObject(*this);
    }
}

// Walks back from the last method; an index that no method has, such as a bad one in a record
// file, ends in null.
Method* AddressableBase::findMethod(uint32_t index) const {
    Method* method = _lastMethod;
    while (method && method->index() != index) {
        method = method->_previous;
    }
    return method;
}

} // namespace net::rpc
