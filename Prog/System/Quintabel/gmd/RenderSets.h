#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/StringF.h"
#include "mem/Pool.h"

namespace gmd {

/// One enabled name.
struct RenderSet : cstl::ExclusiveBidirectionalList<RenderSet>::Item {
    explicit RenderSet(char const* fullName);

    cstl::StringF<32> name;
    uint32_t key;
};

/// The debug categories that are switched on. A name counts by its first 31 characters, and by their case.
/// UI thread only.
class RenderSets {
public:
    explicit RenderSets(mem::PoolPtr pool) : _pool(std::move(pool)) {}
    ~RenderSets();

    /// Both ignore null. A name that doesn't fit into the pool stays off.
    void add(char const* name);
    void remove(char const* name);

    /// True for null: what belongs to no category is always drawn.
    bool contains(char const* name) const { return !name || _find(name); }

private:
    RenderSet* _find(char const* name) const;

    mem::PoolPtr _pool;
    cstl::ExclusiveBidirectionalList<RenderSet> _sets;
};

} // namespace gmd
