#pragma once

#include "mem/Pool.h"

namespace ovs::detail {

/// Redirects the last global `delete` on this thread into a pool of the caller's choice. That is how
/// mem::destroy learns where the block of a polymorphic object starts; other code has no need of it.
///
/// While a scope is open, each `delete` is held back until the next one shows that it was a member's and
/// belongs to the default pool. The one still held at the end is the object's own. Scopes nest.
class PoolDeleteScope {
public:
    PoolDeleteScope();
    PoolDeleteScope(PoolDeleteScope const&) = delete;
    PoolDeleteScope& operator=(PoolDeleteScope const&) = delete;

    /// Closes the scope and frees the block held back, if any, into `pool`. Must be called exactly once.
    void finish(void const* codeAddr, mem::PoolPtr const& pool);

    /// The global `delete`: hands `block` to the thread's innermost scope or, without one, to the default
    /// pool.
    static void deleteBlock(void* block, void const* codeAddr, unsigned type);

private:
    void _freeCapturedIntoDefaultPool();

    void* _captured = nullptr;
    void const* _capturedCodeAddr = nullptr;
    unsigned _capturedType = 0;
    PoolDeleteScope* _previous;
};

} // namespace ovs::detail
