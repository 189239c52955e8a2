/*
 * Allocates, loads and frees the array that holds a mapping's bone and extra sources.
 */
#include "anim/NodeMapping.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(anim::NodeMapping);

namespace anim {

NodeMapping::NodeMapping(uint32_t bones, uint32_t extras)
    : boneCount(bones), extraCount(extras), indices(new int32_t[bones + extras]) {
    std::fill_n(indices, bones + extras, noSource);
}

NodeMapping::NodeMapping(datacompile::Input& in) {
    // Widened before adding, since the sum of two 32-bit counts may need more than 32 bits.
    uint64_t const count = uint64_t{boneCount} + extraCount;
    in.relocateArray(indices, count);
    in.record(this);
}

NodeMapping::~NodeMapping() {
    delete[] indices;
}

} // namespace anim
