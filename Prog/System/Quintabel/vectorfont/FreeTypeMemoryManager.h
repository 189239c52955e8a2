/*
 * Lets FreeType allocate from a pool. The pool's address travels in the record's `user` field, and
 * the static callbacks take it back out of the record that FreeType hands them with each request.
 */
#pragma once

#include "mem/Pool.h"

#include <ft2build.h>
#include FT_SYSTEM_H

namespace vectorfont {

/// FreeType's memory interface over a pool.
class FreeTypeMemoryManager : public FT_MemoryRec_ {
public:
    /// `pool` must outlive it.
    explicit FreeTypeMemoryManager(mem::Pool& pool) : FT_MemoryRec_{&pool, _alloc, _free, _realloc} {}

private:
    // FreeType's requests name no alignment, so each block gets one that suits any standard scalar
    // type.
    static constexpr size_t alignment = alignof(std::max_align_t);

    static mem::Pool& _pool(FT_Memory memory) { return *static_cast<mem::Pool*>(memory->user); }

    static void* _alloc(FT_Memory memory, long size) {
        return _pool(memory).allocate(static_cast<size_t>(size), alignment);
    }
    static void _free(FT_Memory memory, void* block) { _pool(memory).deallocate(block); }
    static void* _realloc(FT_Memory memory, long /*currentSize*/, long newSize, void* block) {
        return _pool(memory).reallocate(block, static_cast<size_t>(newSize), alignment);
    }
};

} // namespace vectorfont
