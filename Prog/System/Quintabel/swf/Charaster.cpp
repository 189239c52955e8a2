/*
 * Loads a character's name from a data image, and holds what characters share for matching names
 * and claiming state.
 */
#include "swf/Charaster.h"

#include "datacompile/AutoRegister.h"

#include <cstring>

DATACOMPILE_REGISTER(swf::Charaster);

namespace swf {

Charaster::Charaster(datacompile::Input& in) {
    in.relocateString(name);
    in.record(this);
}

Charaster* Charaster::findByName(char const* wanted) {
    return name && wanted && std::strcmp(name, wanted) == 0 ? this : nullptr;
}

uint32_t Charaster::_allocateState(uint32_t& stateOffset, uint32_t offset, uint32_t size) {
    // Later placements keep the first offset and take no more bytes.
    if (stateOffset != noStateOffset) {
        return 0;
    }
    stateOffset = offset;
    return size;
}

} // namespace swf
