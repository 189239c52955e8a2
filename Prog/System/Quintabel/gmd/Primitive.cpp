#include "gmd/Primitive.h"

#include "gmd/DrawLock.h"
#include "gmd/Manager.h"

namespace gmd {

Primitive::Primitive() : _pool(currentPool()) {}

Primitive::~Primitive() {
    if (_owner) {
        _owner->remove(this);
    }
    if (_live) {
        LiveList::destroyEntry(*_live);
    }
}

mem::PoolPtr const& Primitive::currentPool() {
    return Manager::_gmdMemPool;
}

void safeDestroy(Primitive* primitive) {
    if (primitive && !primitive->isDummy()) {
        // From the start: the primitive is still listed while its derived parts go.
        DrawLock const lock;
        mem::destroy(primitive->_pool, primitive);
    }
}

} // namespace gmd
