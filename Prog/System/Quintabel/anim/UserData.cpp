/*
 * Registers the event payload base and records instances built from an image.
 */
#include "anim/UserData.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(anim::UserData);

namespace anim {

UserData::UserData(datacompile::Input& in) {
    in.record(this);
}

} // namespace anim
