/*
 * Makes a sound loadable from a movie's file, relocating its source string.
 */
#include "swf/Sound.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(swf::Sound);

namespace swf {

Sound::Sound(datacompile::Input& in) : Charaster(in) {
    in.relocateString(source);
    in.record(this);
}

} // namespace swf
