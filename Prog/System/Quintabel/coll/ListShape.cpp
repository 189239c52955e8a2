/*
 * Forwards raycasts and transform updates to the members in order, and checks that a stored list
 * can be walked within fixed bounds.
 */
#include "coll/ListShape.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(coll::ListShape);
DATACOMPILE_REGISTER(cstl::BidirectionalListStoreItem<coll::ShapePtr>);

namespace coll {
namespace {

// Queries recurse through lists, so a stored one must neither hold itself nor unfold without bounds.
constexpr int maxStoredDepth = 32;
constexpr int maxStoredVisits = 1 << 16;

} // namespace

ListShape::ListShape(datacompile::Input& in) : Shape(in), ShapeContainer(in), members(in) {
    in.record(this);
}

bool ListShape::raycast(RayQuery const& query, RayResult& result) {
    if (!query.ignores(*this)) {
        for (ShapePtr const& member : members) {
            // Members share one result, so a later one replaces an earlier hit only if it is
            // nearer.
            member->raycast(query, result);
        }
    }
    return result.hasHit();
}

void ListShape::updateTransforms(Transform const& parent) {
    for (ShapePtr const& member : members) {
        member->updateTransforms(parent);
    }
}

void ListShape::addShape(ShapePtr const& shape) {
    if (shape) {
        members.push_back(shape);
    }
}

bool ListShape::_Validator() const {
    int visitsLeft = maxStoredVisits;
    return _canBeWalked(0, visitsLeft);
}

// Visits count each path rather than each distinct list. Sixteen lists that each hold the next one
// twice would need 131070 visits and fail, while fifteen need 65534 and pass. A list inside itself
// fails at depth 32 at the latest.
bool ListShape::_canBeWalked(int depth, int& visitsLeft) const {
    return depth < maxStoredDepth && std::ranges::all_of(members, [&](ShapePtr const& member) {
               return member && --visitsLeft >= 0 &&
                      (member->getType() != List ||
                       static_cast<ListShape const&>(*member)._canBeWalked(depth + 1, visitsLeft));
           });
}

} // namespace coll
