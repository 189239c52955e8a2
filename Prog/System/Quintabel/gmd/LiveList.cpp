/*
 * Links each adopted primitive with an entry that counts down its time. `age` marks the entries
 * that have run out and takes their primitives off the screen, and `destroyExpired` frees them
 * later. An entry goes by way of its primitive, whose destructor calls `destroyEntry`.
 */
#include "gmd/LiveList.h"

#include "gmd/DrawList.h"
#include "gmd/DrawLock.h"

namespace gmd {

PrimitiveLive* PrimitiveLive::lifetime(float seconds) {
    DrawLock const lock;
    _remaining = seconds;
    return this;
}

LiveList::~LiveList() {
    // Destroying the primitive also erases its entry, which is what ends the loop.
    while (!_entries.empty()) {
        safeDestroy(_entries.first()->_primitive);
    }
}

PrimitiveLive* LiveList::adopt(Primitive& primitive) {
    DrawLock const lock;
    if (primitive._live) {
        return primitive._live;
    }
    PrimitiveLive* const entry = mem::create<PrimitiveLive>(_pool);
    if (entry) {
        entry->_list = this;
        entry->_primitive = &primitive;
        primitive._live = entry;
        _entries.push_back(*entry);
    }
    return entry;
}

void LiveList::age(float seconds, DrawList& screen) {
    DrawLock const lock;
    for (PrimitiveLive& entry : _entries) {
        // Tested before subtracting: 0.25 with steps of 0.1 goes to 0.15, 0.05 and -0.05, and the
        // fourth call removes the primitive.
        if (entry._remaining >= 0) {
            entry._remaining -= seconds;
        } else {
            entry._hasExpired = _hasExpiredEntries = true;
            screen.remove(entry._primitive);
        }
    }
}

void LiveList::destroyExpired() {
    DrawLock const lock;
    if (!std::exchange(_hasExpiredEntries, false)) {
        return;
    }
    for (PrimitiveLive* next = _entries.first(); next;) {
        // Steps on first, since `safeDestroy` frees the entry.
        PrimitiveLive const* const entry = std::exchange(next, Entries::next(*next));
        if (entry->_hasExpired) {
            safeDestroy(entry->_primitive);
        }
    }
}

void LiveList::destroyEntry(PrimitiveLive& entry) {
    DrawLock const lock;
    LiveList& list = *entry._list;
    list._entries.erase(entry);
    mem::destroy(list._pool, &entry);
}

} // namespace gmd
