/*
 * Keeps the source-to-copy pairs of nested passes as a stack in one static array. A pass notes the
 * fill level when it is constructed and appends above it, and its destructor cuts the array back
 * to that level, so passes must end in the reverse order of their creation.
 */
#include "datainstance/PointerTranslator.h"

#include "ovs/Log.h"

#include <algorithm>

namespace datainstance {
namespace {

struct PointerMap {
    void const* source;
    void* copy;
};

constinit PointerMap entries[PointerTranslator::maxEntries] = {};
constinit uint32_t entryCount = 0;

} // namespace

PointerTranslator::PointerTranslator(mem::PoolPtr const& pool) : _pool(pool), _firstEntry(entryCount) {}

PointerTranslator::~PointerTranslator() {
    entryCount = _firstEntry;
}

bool PointerTranslator::addEntry(void const* source, void* copy) {
    if (entryCount == maxEntries) {
        OVS_LOG_CRITICAL("datainstance")
            << "[PointerTranslator::addEntry] items vector is full, datainstancing failed";
        fail();
        return false;
    }
    entries[entryCount++] = {source, copy};
    return true;
}

void PointerTranslator::markDestroyed(void const* object) {
    if (entryCount < maxEntries) {
        // The object stands as its own copy, so that find() gives non-null for it in
        // isDestroyed().
        addEntry(object, const_cast<void*>(object));
    } else {
        _destroyedOverflow.push_back(object);
    }
}

bool PointerTranslator::isDestroyed(void const* object) const {
    return find(object) || std::ranges::find(_destroyedOverflow, object) != _destroyedOverflow.end();
}

void* PointerTranslator::find(void const* source) const {
    // Starting at this pass's first pair hides those of an enclosing pass.
    for (uint32_t index = _firstEntry; index < entryCount; ++index) {
        if (entries[index].source == source) {
            return entries[index].copy;
        }
    }
    return nullptr;
}

} // namespace datainstance
