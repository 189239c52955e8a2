/*
 * Splits items by transparency into lists of pointers, so an item must stay alive until the next
 * render or clear.
 */
#include "gfx/RenderQueue.h"

#include "gfx/RenderItem.h"

namespace gfx {

RenderQueue::RenderQueue(uint32_t groupCount, uint32_t capacity) : _opaque(capacity) {
    _groups.reserve(groupCount);
    for (uint32_t i = 0; i < groupCount; ++i) {
        _groups.emplace_back(capacity);
    }
}

void RenderQueue::add(RenderItem const& item, uint32_t group, bool force) {
    // A forced opaque item skips the opaque list and is sorted with its group.
    if (!force && !item.material->isTransparent()) {
        _opaque.add(item);
    } else if (group < _groups.size()) {
        _groups[group].add(item);
    }
}

void RenderQueue::render(cam::Camera const* camera, uint32_t pass) {
    // Opaque items come first, so that transparent ones blend over them. Groups follow by index,
    // whatever their distances.
    _opaque.drawAndClear(*camera, pass, RenderItemList::Order::AsAdded);
    for (RenderItemList& group : _groups) {
        group.drawAndClear(*camera, pass, RenderItemList::Order::FarToNear);
    }
}

void RenderQueue::clear() {
    _opaque.clear();
    for (RenderItemList& group : _groups) {
        group.clear();
    }
}

} // namespace gfx
