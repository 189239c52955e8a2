/*
 * Keeps primitives in drawing order. Each one's `_owner` records its membership, so it can be in
 * only one list at a time, and `has` needs no search. `remove` calls `has` while holding DrawLock,
 * so the lock must allow nesting.
 */
#include "gmd/DrawList.h"

#include "gmd/DrawLock.h"

namespace gmd {

DrawList::~DrawList() {
    // Ends because `add` made this list the owner of each listed primitive, so `remove` takes it
    // out.
    while (!_primitives.empty()) {
        remove(_primitives.first());
    }
}

void DrawList::add(Primitive* primitive) {
    DrawLock const lock;
    if (primitive && !primitive->isDummy() && !primitive->_owner) {
        primitive->_owner = this;
        _primitives.push_back(*primitive);
    }
}

void DrawList::remove(Primitive* primitive) {
    DrawLock const lock;
    if (has(primitive)) {
        primitive->_owner = nullptr;
        _primitives.erase(*primitive);
    }
}

bool DrawList::has(Primitive const* primitive) const {
    DrawLock const lock;
    return primitive && primitive->_owner == this;
}

void DrawList::draw(cam::Camera& camera) {
    DrawLock const lock;
    for (Primitive& primitive : _primitives) {
        primitive.draw(&camera);
    }
}

} // namespace gmd
