/*
 * Brings a movie's records to life from a loaded image. Each constructor first passes the input to
 * its base and list members, then relocates its own string and object pointers, and last records
 * itself. The root record's validator then runs one check over the whole movie and refuses it if
 * that names a problem.
 */
#include "swf/FlashInstanceCreationData.h"

#include "datacompile/AutoRegister.h"
#include "ovs/Log.h"
#include "swf/LogChannel.h"
#include "swf/Movie.h"
#include "swf/MovieCheck.h"
#include "swf/ReplaceableCharacter.h"
#include "swf/Text.h"

DATACOMPILE_REGISTER(swf::Rect);
DATACOMPILE_REGISTER(swf::MovieControllerData);
DATACOMPILE_REGISTER(swf::MovieControllerData::Item);
DATACOMPILE_REGISTER(swf::LabelControllerData);
DATACOMPILE_REGISTER(swf::LabelControllerData::Item);
DATACOMPILE_REGISTER(swf::FlashInstanceCreationData);
DATACOMPILE_REGISTER(swf::FlashInstanceCreationData::Item);

namespace swf {

MovieControllerData::MovieControllerData(datacompile::Input& in) : Item(in) {
    in.relocateString(path);
    in.relocate(movie);
    in.record(this);
}

LabelControllerData::LabelControllerData(datacompile::Input& in) : Item(in) {
    in.relocateString(label);
    in.relocate(text);
    in.record(this);
}

// Only the count gets a value here; the rectangle, colour and state size have no initialiser.
FlashInstanceCreationData::FlashInstanceCreationData(datacompile::Input& in)
    : Item(in), movieControllers(in), labelControllers(in), replaceables(in), instanceCount(0) {
    in.relocateString(name);
    in.relocate(root);
    in.record(this);
}

bool FlashInstanceCreationData::_Validator() const {
    char const* const problem = findMovieProblem(*this);
    if (problem) {
        OVS_LOG_ERROR(playerLogChannel) << "movie '" << name << "' is damaged: " << problem;
    }
    return !problem;
}

} // namespace swf
