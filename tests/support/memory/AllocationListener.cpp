/*
 * Passes the pools' allocation events on to a linked list of listeners through a single observer,
 * which is installed while the list has members. An allocation is first checked against the
 * thread's ignore depth, then attributed to our own code or not, and then offered to each listener
 * under one global lock. Listeners guard their own data with that lock too.
 */
#include "tests/support/memory/AllocationListener.h"

#include "str/CString.h"
#include "tests/support/memory/OwnCode.h"

#include <cinttypes>
#include <string_view>

namespace support {
namespace {

constexpr std::string_view interpreterPoolPrefix = "lua-";

std::recursive_mutex listenersMutex;
thread_local int ignoreDepth = 0;

} // namespace

class AllocationListener::Dispatcher final : public mem::AllocationObserver {
public:
    static Dispatcher instance;

    void onAllocated(mem::Pool const& pool, void const* block, size_t size, void const* codeAddr) override {
        // Only allocations are hidden; frees and kept blocks are still passed on.
        if (ignoreDepth > 0) {
            return;
        }
        // Decided outside the lock: it consults the loader, which allocates while it holds a lock of its own.
        bool const isOurs = !std::string_view(pool.getName()).starts_with(interpreterPoolPrefix) &&
                            isCalledByOwnCode(codeAddr);
        Allocation allocation{&pool, block, size, codeAddr, {}};
        str::copy(allocation.poolName, pool.getName());
        forEach([&](AllocationListener& listener) {
            if (listener._onlyPool ? listener._onlyPool == &pool : isOurs) {
                listener.onAllocated(allocation);
            }
        });
    }

    void onFreeing(mem::Pool const& pool, void const* block) override {
        forEach([&](AllocationListener& listener) { listener.onFreeing(pool, block); });
    }

    void onKept(mem::Pool const& pool, void const* block) override {
        forEach([&](AllocationListener& listener) { listener.onKept(pool, block); });
    }

    AllocationListener* first = nullptr;

private:
    void forEach(auto tell) {
        // Held for the whole walk, so once stopListening has returned, no other thread is still
        // inside that listener's callback.
        auto const guard = lock();
        for (AllocationListener* listener = first; listener; listener = listener->_next) {
            tell(*listener);
        }
    }
};

// Constant initialisation makes it usable before any dynamic initialiser runs, in whatever order
// those come.
constinit AllocationListener::Dispatcher AllocationListener::Dispatcher::instance;

std::string AllocationListener::Allocation::describe() const {
    char line[160];
    str::snprintf(line, sizeof(line), "%zu bytes from pool '%s', asked for at 0x%" PRIxPTR "\n", size,
                  poolName, offsetInProgram(codeAddr));
    return line;
}

void AllocationListener::startListening() {
    auto const guard = lock();
    _next = std::exchange(Dispatcher::instance.first, this);
    mem::AllocationObserver::current = &Dispatcher::instance;
}

void AllocationListener::stopListening() {
    auto const guard = lock();
    // Walks the links rather than the listeners, so the head needs no special case. With B before
    // A in the list, removing A ends at B's `_next` and sets it to null. The listener must be in
    // the list, as the loop has no check for its end.
    AllocationListener** link = &Dispatcher::instance.first;
    while (*link != this) {
        link = &(*link)->_next;
    }
    *link = _next;
    if (!Dispatcher::instance.first) {
        mem::AllocationObserver::current = nullptr;
    }
}

std::unique_lock<std::recursive_mutex> AllocationListener::lock() {
    // Recursive, because a thread that holds it while building a report can free a block and come
    // back through onFreeing.
    return std::unique_lock(listenersMutex);
}

IgnoreAllocations::IgnoreAllocations() {
    // A depth rather than a flag, so the end of an inner scope does not end the outer one.
    ++ignoreDepth;
}

IgnoreAllocations::~IgnoreAllocations() {
    --ignoreDepth;
}

} // namespace support
