#include "lang/PooledText.h"

#include "mem/Align.h"

#include <algorithm>

namespace cstl {

using utils::Utf16;

PooledText allocateText(mem::PoolPtr const& pool, size_t capacity) {
    auto* const units =
        static_cast<Utf16*>(pool->allocate(mem::multiplySizes(capacity, sizeof(Utf16)), alignof(Utf16)));
    if (units) {
        units[0] = 0;
    }
    return PooledText(units, {pool});
}

PooledText copyText(mem::PoolPtr const& pool, utils::WideText text) {
    PooledText copy = allocateText(pool, text.size() + 1);
    if (copy) {
        *std::ranges::copy(text, copy.get()).out = 0;
    }
    return copy;
}

} // namespace cstl
