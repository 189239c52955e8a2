/*
 * Lends the memory in which a call is composed. `acquire` tries the calling thread's kept block,
 * then the shared one, and allocates a block of the configured size when neither can be lent.
 * `release` recognises a kept block by its start address and frees any other. It must run on the
 * thread that acquired, because another thread would not find the private block and would free it.
 */
#include "net/rpc/Buffer.h"

#include "net/rpc/Manager.h"

#include <utility>

namespace net::rpc {
namespace {

using Memory = std::span<std::byte>;

Memory allocateMemory(size_t size) {
    std::byte* const bytes = mem::allocateArray<std::byte>(mem::defaultPool(), size);
    // A failed allocation has size 0, so nothing is written through the null pointer.
    return {bytes, bytes ? size : 0};
}

void freeMemory(Memory memory) {
    mem::freeArray(mem::defaultPool(), memory.data());
}

/// A block that is kept for reuse and lent to one call at a time.
class KeptMemory {
public:
    void create(size_t size) {
        destroy();
        _memory = allocateMemory(size);
    }

    /// A block that is out on loan is disowned, so that its borrower frees it.
    void destroy() {
        if (!std::exchange(_isLent, false)) {
            freeMemory(_memory);
        }
        _memory = {};
    }

    // An absent block is never marked as lent, because the exchange runs only when there is
    // memory.
    Memory lend() { return _memory.empty() || std::exchange(_isLent, true) ? Memory() : _memory; }

    bool takeBack(Memory memory) {
        bool const isOurs = memory.data() == _memory.data();
        // A foreign block, such as one allocated for a nested call, leaves an outstanding loan in
        // force.
        _isLent = _isLent && !isOurs;
        return isOurs;
    }

private:
    Memory _memory;
    bool _isLent = false;
};

constinit thread::CriticalSection sharedLock;
constinit KeptMemory sharedMemory;
constinit thread_local KeptMemory privateMemory;

} // namespace

AllocFreeBuffer::AllocFreeBuffer(size_t size) : _memory(allocateMemory(size)) {}

AllocFreeBuffer::~AllocFreeBuffer() {
    freeMemory(_memory);
}

constinit ManagerBuffer ManagerBuffer::buffer;

Memory ManagerBuffer::acquire() {
    Memory memory = privateMemory.lend();
    if (memory.empty()) {
        thread::ScopedLock lock(sharedLock);
        memory = sharedMemory.lend();
    }
    return memory.empty() ? allocateMemory(Manager::getConfiguration().callBufferSize) : memory;
}

void ManagerBuffer::release(Memory memory) {
    if (privateMemory.takeBack(memory)) {
        return;
    }
    thread::ScopedLock lock(sharedLock);
    if (!sharedMemory.takeBack(memory)) {
        freeMemory(memory);
    }
}

void ManagerBuffer::_createShared(size_t size) {
    thread::ScopedLock lock(sharedLock);
    sharedMemory.create(size);
}

void ManagerBuffer::_destroyShared() {
    thread::ScopedLock lock(sharedLock);
    sharedMemory.destroy();
}

void ManagerBuffer::_createPrivate(size_t size) {
    privateMemory.create(size);
}

void ManagerBuffer::_destroyPrivate() {
    privateMemory.destroy();
}

} // namespace net::rpc
