#pragma once

#include "mem/Pool.h"
#include "mem/PoolResourcesHolder.h"
#include "thread/CriticalSection.h"

#include <memory>

// The holders that the creation functions place beside their pools.
namespace mem::detail {

/// Gives one block, which contains this holder, back to its host.
class PRH_SingleAllocationFromHostPool : public PoolResourcesHolder {
public:
    PRH_SingleAllocationFromHostPool(void* allocation, PoolPtr host, unsigned type)
        : _allocation(allocation), _host(std::move(host)), _type(type) {}

protected:
    void releaseResources() override {
        PoolPtr const host = std::move(_host);
        host->deallocate(_allocation, callSite(), _type);
    }

private:
    void* _allocation;
    PoolPtr _host;
    unsigned _type;
};

/// The same for a block that also contains the pool's lock.
class PRH_SingleAllocationFromHostPool_CriticalSectionPtr final : public PRH_SingleAllocationFromHostPool {
public:
    PRH_SingleAllocationFromHostPool_CriticalSectionPtr(thread::CriticalSection* lock, void* allocation,
                                                        PoolPtr host, unsigned type)
        : PRH_SingleAllocationFromHostPool(allocation, std::move(host), type), _lock(lock) {}

private:
    void releaseResources() override {
        std::destroy_at(_lock);
        PRH_SingleAllocationFromHostPool::releaseResources();
    }

    thread::CriticalSection* _lock;
};

/// Destroys the lock of a pool that lies in its creator's memory.
class PRH_CriticalSectionPtr final : public PoolResourcesHolder {
public:
    explicit PRH_CriticalSectionPtr(thread::CriticalSection* lock) : _lock(lock) {}

private:
    void releaseResources() override { std::destroy_at(_lock); }

    thread::CriticalSection* _lock;
};

} // namespace mem::detail
