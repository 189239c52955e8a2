#include "gfx/RenderItemList.h"

#include "gfx/RenderItem.h"

#include <cmath>
#include <tuple>

namespace gfx {

void RenderItemList::drawAndClear(cam::Camera const& camera, uint32_t pass, Order order) {
    if (order != Order::AsAdded) {
        for (Entry& entry : _entries) {
            float const distance = entry.item->sortDistance(camera);
            // A key that is no number would break the sort.
            entry.sortKey = std::isnan(distance) ? 0 : order == Order::FarToNear ? -distance : distance;
        }
        // A stable sort would allocate.
        std::ranges::sort(_entries, {},
                          [](Entry const& entry) { return std::tuple(entry.sortKey, entry.sequence); });
    }
    for (Entry const& entry : _entries) {
        entry.item->draw(camera, pass);
    }
    clear();
}

} // namespace gfx
