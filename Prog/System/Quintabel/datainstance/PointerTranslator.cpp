#include "datainstance/PointerTranslator.h"

#include "ovs/Log.h"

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

void PointerTranslator::addEntry(void const* source, void* copy) {
    if (entryCount == maxEntries) {
        OVS_LOG_CRITICAL("datainstance")
            << "[PointerTranslator::addEntry] items vector is full, datainstancing failed";
        return;
    }
    entries[entryCount++] = {source, copy};
}

void* PointerTranslator::find(void const* source) const {
    for (uint32_t index = _firstEntry; index < entryCount; ++index) {
        if (entries[index].source == source) {
            return entries[index].copy;
        }
    }
    return nullptr;
}

} // namespace datainstance
