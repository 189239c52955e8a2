/*
 * Keeps a per-thread chain of open scopes, each holding at most one deleted block. If an object's
 * destructor deletes member A and then the object's block B is deleted, B's arrival sends A to the
 * default pool, and finish frees B into the chosen one.
 */
#include "mem/PoolDeleteScope.h"

#include "mem/DefaultPool.h"
#include "mem/New.h"

namespace ovs::detail {
namespace {

constinit thread_local PoolDeleteScope* innermostScope = nullptr;

} // namespace

PoolDeleteScope::PoolDeleteScope() : _previous(std::exchange(innermostScope, this)) {
    // A scope opened inside another proves that the outer one's held block was not its last.
    if (_previous) {
        _previous->_freeCapturedIntoDefaultPool();
    }
}

void PoolDeleteScope::finish(void const* codeAddr, mem::PoolPtr const& pool) {
    // Unlinked first, so a `delete` made during the freeing cannot land in this finished scope.
    innermostScope = _previous;
    mem::detail::deallocateIn(pool, _captured, codeAddr, _capturedType);
}

void PoolDeleteScope::deleteBlock(void* block, void const* codeAddr, unsigned type) {
    PoolDeleteScope* const scope = innermostScope;
    if (!scope) {
        mem::detail::deallocateIn(defaultPool, block, codeAddr, type);
        return;
    }
    scope->_freeCapturedIntoDefaultPool();
    scope->_captured = block;
    scope->_capturedCodeAddr = codeAddr;
    scope->_capturedType = type;
}

void PoolDeleteScope::_freeCapturedIntoDefaultPool() {
    mem::detail::deallocateIn(defaultPool, std::exchange(_captured, nullptr), _capturedCodeAddr,
                              _capturedType);
}

} // namespace ovs::detail
