/*
 * Creates the data manager's shared state in the order pool, allocator map, file table, and takes
 * it down in reverse, so that the pool outlasts the other two. Once a step of init() fails, the
 * later ones are not tried.
 */
#include "datamng/DataMng.h"

#include "datamng/AllocatorMap.h"
#include "datamng/FileTable.h"
#include "mem/CreatePool.h"

namespace datamng {
namespace {

constinit mem::PoolPtr pool;

} // namespace

bool init(char const* rootPrefix, uint32_t fileTableNodes, uint32_t commonPoolSize) {
    if (!pool) {
        mem::createBufferPool(pool, "sys-datamng-common", commonPoolSize, mem::defaultPool(), true);
    }
    return pool && DefaultAllocatorMap::createInstance() &&
           FileTable::createInstance(rootPrefix, fileTableNodes);
}

void term() {
    FileTable::destroyInstance();
    DefaultAllocatorMap::destroyInstance();
    pool.reset();
}

mem::PoolPtr const& commonPool() {
    return pool;
}

} // namespace datamng
