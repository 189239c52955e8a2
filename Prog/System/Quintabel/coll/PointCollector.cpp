/*
 * Keeps the nearest contact and lowers the search limit to its distance, so a collector must be
 * reset before an unrelated query.
 */
#include "coll/PointCollector.h"

namespace coll {

ClosestPointCollector::ClosestPointCollector(ShapePtr const& ownShape)
    : _ownShape(ownShape), _best{.shape = ownShape} {}

void ClosestPointCollector::reset() {
    PointCollector::reset();
    _hasContact = false;
    _best = {.shape = _ownShape};
}

void ClosestPointCollector::addContact(Contact const& contact) {
    // Equal distances keep the earlier contact.
    if (!_hasContact || contact.distance < _best.distance) {
        _best = contact;
        _hasContact = true;
    }
    maxDistance = _best.distance;
}

} // namespace coll
