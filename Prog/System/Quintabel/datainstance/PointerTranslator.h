#pragma once

#include "mem/Pool.h"

#include <vector>

namespace datainstance {

/// One pass of copying loaded data, or of destroying such a copy. It remembers which objects have been dealt
/// with, so that what the source shares stays shared in the copy. The pairs lie in one static table: main
/// thread only.
class PointerTranslator {
public:
    static constexpr uint32_t maxEntries = 10240;

    /// `pool` is where the copies live.
    explicit PointerTranslator(mem::PoolPtr const& pool = mem::defaultPool());
    PointerTranslator(PointerTranslator const&) = delete;
    PointerTranslator& operator=(PointerTranslator const&) = delete;

    /// Forgets the pairs of this pass.
    ~PointerTranslator();

    mem::PoolPtr const& pool() const { return _pool; }

    /// A full table logs, drops the pair and fails the pass.
    bool addEntry(void const* source, void* copy);

    /// The first copy recorded for `source` in this pass, or null.
    void* find(void const* source) const;

    /// Once a copying pass has failed it makes no more copies, so those that it has made may have null
    /// members. They are good for nothing but being destroyed.
    void fail() { _hasFailed = true; }
    bool hasFailed() const { return _hasFailed; }

    /// For a destroying pass, which cannot fail: what the table has no room for is kept on the heap.
    void markDestroyed(void const* object);
    bool isDestroyed(void const* object) const;

private:
    mem::PoolPtr _pool;
    /// Not 0 only for a pass that was opened inside another.
    uint32_t _firstEntry;
    bool _hasFailed = false;
    std::vector<void const*> _destroyedOverflow;
};

} // namespace datainstance
