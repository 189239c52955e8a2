/*
 * Does the locking, use counting and reporting behind `crt::Component`. Each record has its own
 * spin lock, held by the caller around `addUse` and `dropUse`, while one mutex guards the list of
 * live records that all components share. The count's steps from 0 to 1 and back link and unlink a
 * record, so the list holds just the components in use.
 */
#include "crt/ComponentHolder.h"

#include "crt/Output.h"

#include <cinttypes>
#include <mutex>
#include <pthread.h>
#include <sched.h>

namespace crt::detail {
namespace {

constinit std::mutex liveComponentsMutex;
constinit ComponentHolderBase* liveComponents = nullptr;

uintptr_t currentThread() {
    return static_cast<uintptr_t>(pthread_self());
}

} // namespace

InitStatus::~InitStatus() {
    if (!_succeeded) {
        outputString("Warning: component initialization failed\n");
        output("..code localtion: 0x%08" PRIxPTR "\n", reinterpret_cast<uintptr_t>(_codeLocation));
        output("..component name: %s\n", _componentName);
    }
}

bool ComponentHolderBase::lock() {
    uintptr_t const self = currentThread();
    // A failed exchange writes the current owner into `owner`, so it is set back to 0, the mark of
    // a free lock, before the next try.
    for (uintptr_t owner = 0; !_owner.compare_exchange_weak(owner, self); owner = 0) {
        // The thread already holds this lock and would wait for itself forever.
        if (owner == self) {
            printFatalError("circular references are disabled and never will be enabled", _name,
                            __builtin_return_address(0));
            return false;
        }
        sched_yield();
    }
    return true;
}

void ComponentHolderBase::unlock() {
    uintptr_t self = currentThread();
    if (!_owner.compare_exchange_strong(self, 0)) {
        printFatalError("invalid lock/unlock sequence, that should never happen", _name,
                        __builtin_return_address(0));
    }
}

void ComponentHolderBase::addUse() {
    if (_useCount++ == 0) {
        linkGlobal(true);
    }
}

bool ComponentHolderBase::dropUse() {
    // Going from 2 uses to 1 ends here with false; going from 1 to 0 falls through, and the caller
    // must then destroy the component.
    if (_useCount == 0 || --_useCount > 0) {
        return false;
    }
    linkGlobal(false);
    return true;
}

void ComponentHolderBase::reportFailedStart() const {
    printFatalError("initialization failed, program aborted", _name, __builtin_return_address(0));
}

void ComponentHolderBase::reportLateConfiguration() const {
    printFatalError("configuration of already inited component", _name, __builtin_return_address(0));
}

int ComponentHolderBase::reportLiveComponents() {
    std::lock_guard guard(liveComponentsMutex);
    if (liveComponents) {
        outputString("Error: not all components are terminated during program run!\n");
    }
    int count = 0;
    for (ComponentHolderBase const* holder = liveComponents; holder; holder = holder->_next, ++count) {
        output("..component name: %s, uses: %d\n", holder->_name, holder->useCount());
    }
    return count;
}

void ComponentHolderBase::linkGlobal(bool link) {
    std::lock_guard guard(liveComponentsMutex);
    if (link) {
        _next = liveComponents;
        liveComponents = this;
        return;
    }
    // `slot` points at the link that leads to a record, so the head needs no special case. The
    // loop has no end test: the record must be in the list.
    ComponentHolderBase** slot = &liveComponents;
    while (*slot != this) {
        slot = &(*slot)->_next;
    }
    *slot = _next;
}

} // namespace crt::detail
