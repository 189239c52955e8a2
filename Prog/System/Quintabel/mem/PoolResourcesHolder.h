#pragma once

#include <atomic>
#include <cstdint>

namespace mem::detail {

/// Gives back what a group of pools lives in, once the last of them has been destroyed.
/// Each pool of the group holds one reference. Any thread may drop the last.
class PoolResourcesHolder {
public:
    PoolResourcesHolder(PoolResourcesHolder const&) = delete;
    PoolResourcesHolder& operator=(PoolResourcesHolder const&) = delete;

    void addRef() { ++_references; }

    void release() {
        if (--_references == 0) {
            releaseResources();
        }
    }

protected:
    PoolResourcesHolder() = default;
    ~PoolResourcesHolder() = default;

    /// Called once. The holder usually lies inside the memory that it releases.
    virtual void releaseResources() = 0;

private:
    std::atomic<uint32_t> _references{0};
};

} // namespace mem::detail
