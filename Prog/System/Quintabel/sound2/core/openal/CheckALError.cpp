/*
 * Turns OpenAL's error flag into a line in the log and a yes or no. The flag keeps the first error
 * until it is read, and reading clears it, so an unchecked failure shows up at a later check.
 */
#include "sound2/core/openal/CheckALError.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <string>

namespace sound2 {
namespace {

std::string errorName(ALenum code) {
    constexpr char const* names[] = {"ALC_INVALID_DEVICE", "ALC_INVALID_CONTEXT", "ALC_INVALID_ENUM",
                                     "ALC_INVALID_VALUE", "ALC_OUT_OF_MEMORY"};
    // A code below the first becomes a huge index, and is given as a number like one beyond the
    // last.
    auto const index = static_cast<size_t>(code - ALC_INVALID_DEVICE);
    return index < std::size(names) ? names[index] : std::to_string(code);
}

} // namespace

bool checkALError(std::source_location place) {
    ALenum const code = alGetError();
    if (code != AL_NO_ERROR) {
        OVS_LOG_WARNING(openAlChannel) << "OpenAL call failed: " << errorName(code) << ". User message: File "
                                       << place.file_name() << " line " << place.line();
    }
    return code == AL_NO_ERROR;
}

} // namespace sound2
