/*
 * Hands out request slots from a fixed array and counts the files that are open. Opens and closes
 * go through one lock, while slots are claimed without it: a search tries to switch the state of
 * one slot after another and takes the first that lets it.
 */
#include "fs/async/Driver.h"

namespace fs::async {

// If the array cannot be allocated the slot count becomes 0, so a claim finds nothing and returns
// null.
Driver::Driver(uint32_t slotCount)
    : _slots(new (std::nothrow) Request[slotCount]), _slotCount(_slots ? slotCount : 0) {}

File* Driver::openFileLocked(char const* path) {
    thread::ScopedLock const guard(_lock);
    File* const file = openFile(path);
    // A forwarded file is closed through its own driver, so counting it here would leave this
    // count too high.
    if (file && file->getDriver() == this) {
        ++_openFiles;
    }
    return file;
}

void Driver::closeFileLocked(File* file) {
    if (!file) {
        return;
    }
    thread::ScopedLock const guard(_lock);
    --_openFiles;
    closeFile(file);
}

uint32_t Driver::getOpenFileCount() const {
    thread::ScopedLock const guard(_lock);
    return _openFiles;
}

Request* Driver::allocateRequest() {
    return _claimSlot(_allocCursor, Request::State::Free, Request::State::Allocated);
}

Request* Driver::takeQueuedRequest() {
    return _claimSlot(_processCursor, Request::State::Queued, Request::State::Processing);
}

Request* Driver::_claimSlot(std::atomic<uint32_t>& cursor, Request::State from, Request::State to) {
    uint32_t index = cursor.load(std::memory_order_relaxed);
    // One lap at most: with 4 slots and a cursor of 2 it tries 2, 3, 0 and 1.
    for (uint32_t tried = 0; tried < _slotCount; ++tried) {
        if (_slots[index]._changeState(from, to)) {
            cursor.store(index, std::memory_order_relaxed);
            return &_slots[index];
        }
        index = index + 1 < _slotCount ? index + 1 : 0;
    }
    return nullptr;
}

} // namespace fs::async
