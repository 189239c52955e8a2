/*
 * Finds the first key at or past t by walking the x table, then reads y there and one key back for
 * the straight line between.
 */
#include "game/vfx/SplineTable.h"

#include "luax/TableIterator.h"

namespace vfx {

float SplineTable::valueAt(float t) const {
    luax::TableIterator key(x);
    // Negated, so that a t of NaN passes every key and gives 0.
    while (!key.isEnd() && !(key.value().toFloat() >= t)) {
        key.next();
    }
    if (key.isEnd()) {
        return 0;
    }

    int const index = key.keyAsInt();
    float const toX = key.value().toFloat();
    float const toY = y.get(index).toFloat();
    float const fromX = index > 1 ? x.get(index - 1).toFloat() : 0;
    float const fromY = index > 1 ? y.get(index - 1).toFloat() : 0;
    if (t <= fromX) {
        return fromY;
    }
    return t >= toX ? toY : fromY + (toY - fromY) * (t - fromX) / (toX - fromX);
}

} // namespace vfx
