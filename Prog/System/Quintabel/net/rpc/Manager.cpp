/*
 * Keeps a fixed table that maps names to groups, and creates and destroys the buffers that
 * ManagerBuffer lends. The first `_count` rows are in use and are searched one by one. `_findRow`
 * takes no lock itself, so its callers hold `_lock` until they are done with the index.
 */
#include "net/rpc/Manager.h"

#include "net/rpc/Buffer.h"
#include "net/rpc/LogChannel.h"

#include <cstring>

namespace net::rpc {

Manager::Manager(crt::InitStatus& status) : _rows(mem::defaultPool(), configuration().maxGroups) {
    ManagerBuffer::_createShared(configuration().callBufferSize);
    // A missing shared buffer is no failure, because `acquire` can still allocate for each call.
    if (_rows.size() == configuration().maxGroups) {
        status.setSucceeded();
    }
}

Manager::~Manager() {
    ManagerBuffer::_destroyShared();
}

bool Manager::registerGroup(char const* name, Group* group) {
    // 63 characters and the terminator just fill the 64 bytes of `Row::name`, which `strcpy`
    // relies on.
    if (!name || std::strlen(name) > maxNameLength) {
        OVS_LOG_ERROR(logChannel) << "cannot register a group under the name " << name;
        return false;
    }
    thread::ScopedLock lock(_lock);
    if (_count == _rows.size()) {
        OVS_LOG_ERROR(logChannel) << "too many groups, cannot register " << name;
        return false;
    }
    Row& row = _rows[_count++];
    std::strcpy(row.name, name);
    row.group = group;
    return true;
}

Group* Manager::unregisterGroup(char const* name) {
    thread::ScopedLock lock(_lock);
    size_t const index = _findRow(name);
    if (index == _count) {
        return nullptr;
    }
    Group* const group = _rows[index].group;
    // The last row fills the gap, so of two groups with the same name the other may now be found
    // first.
    _rows[index] = _rows[--_count];
    return group;
}

Group* Manager::findGroup(char const* name) const {
    thread::ScopedLock lock(_lock);
    size_t const index = _findRow(name);
    return index == _count ? nullptr : _rows[index].group;
}

void Manager::allocThreadBuffer() {
    ManagerBuffer::_createPrivate(configuration().callBufferSize);
}

void Manager::releaseThreadBuffer() {
    ManagerBuffer::_destroyPrivate();
}

size_t Manager::_findRow(char const* name) const {
    for (size_t index = 0; name && index < _count; ++index) {
        if (std::strcmp(_rows[index].name, name) == 0) {
            return index;
        }
    }
    return _count;
}

} // namespace net::rpc
