#include "datamng/DoNothingPool.h"

namespace datamng {

DoNothingPool DoNothingPool::defaultInstance;

DoNothingPool::DoNothingPool() : Pool("Pool that does nothing") {
    // Never given back, so that no handle ever destroys the static instance.
    mem::PoolPtr::addRef(this);
}

} // namespace datamng
