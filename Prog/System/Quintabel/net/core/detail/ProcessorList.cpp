/*
 * Guards the listeners and the linked list of running calls with one lock, which is free while a
 * listener runs. forEach() works from a copy of the entries and makes a Call for each, which links
 * itself in when built and out when destroyed. A removal takes the entry out first, so that no new
 * call to it can begin, and then sleeps until the calls of other threads have ended.
 */
#include "net/core/detail/ProcessorList.h"

#include "ovs/Log.h"

#include <algorithm>
#include <utility>

namespace net::core::detail {

ProcessorListBase::Call::Call(ProcessorListBase& list, void* processor) : _list(list) {
    thread::ScopedLock lock(list._lock);
    // The caller's snapshot may be out of date. A processor removed since then gets no call, and
    // forEach() skips it.
    if (list._indexOf(processor) < list._entries.count) {
        _processor = processor;
        _thread = thread::getCurrentThreadId();
        _next = std::exchange(list._calls, this);
    }
}

ProcessorListBase::Call::~Call() {
    if (!_processor) {
        return;
    }
    thread::ScopedLock lock(_list._lock);
    Call** place = &_list._calls;
    // Calls of several threads end in any order, so this one need not be the head.
    while (*place != this) {
        place = &(*place)->_next;
    }
    *place = _next;
    if (_list._waiterCount > 0) {
        // Waiters may be after different processors, so all wake and check their own condition.
        _list._callEnded.signalAll();
    }
}

bool ProcessorListBase::empty() const {
    thread::ScopedLock lock(_lock);
    return _entries.count == 0;
}

// Running calls go on: unlike _remove(), this doesn't wait for them.
void ProcessorListBase::clear() {
    thread::ScopedLock lock(_lock);
    _entries.count = 0;
}

bool ProcessorListBase::_add(void* processor) {
    {
        thread::ScopedLock lock(_lock);
        if (_entries.count < capacity) {
            _entries.processors[_entries.count++] = processor;
            return true;
        }
    }
    OVS_LOG_ERROR("net::core") << "too many processors, at most " << capacity << " can be added";
    return false;
}

void ProcessorListBase::_remove(void* processor) {
    thread::ScopedLock lock(_lock);
    if (size_t const index = _indexOf(processor); index < _entries.count) {
        // Removing A from A, B, C leaves C, B.
        _entries.processors[index] = _entries.processors[--_entries.count];
    } else if (_isBeingCalled(processor, true)) {
        // Two callbacks are removing their processor at once, and the first is waiting for this one.
        return;
    }
    ++_waiterCount;
    // Calls by this thread don't count, or a listener that removes itself from its own callback
    // would wait forever.
    _callEnded.wait(_lock, [&] { return !_isBeingCalled(processor, false); });
    --_waiterCount;
}

ProcessorListBase::Snapshot ProcessorListBase::_snapshot() const {
    thread::ScopedLock lock(_lock);
    return _entries;
}

size_t ProcessorListBase::_indexOf(void* processor) const {
    auto const first = _entries.processors.begin();
    return static_cast<size_t>(std::find(first, first + _entries.count, processor) - first);
}

bool ProcessorListBase::_isBeingCalled(void* processor, bool byThisThread) const {
    thread::ThreadId const self = thread::getCurrentThreadId();
    for (Call const* call = _calls; call; call = call->_next) {
        if (call->_processor == processor && (call->_thread == self) == byThisThread) {
            return true;
        }
    }
    return false;
}

} // namespace net::core::detail
