#include "platform/media/OpenAlSetup.h"

#include "platform/base/Log.h"
#include "platform/host/Environment.h"
#include "platform/media/AudioOutput.h"
#include "platform/media/Wav.h"

#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <sys/mman.h>

namespace platform {
namespace {

/// OpenAL takes the name of its output file only from a configuration file. Both are handed over as
/// descriptors, which stay open: nothing is left behind, and no character of the path needs quoting.
bool recordOpenAlInto(std::string const& path) {
    // A program that never makes a sound still leaves a valid file.
    if (!WavWriter().open(path, AudioOutput::sampleRate, AudioOutput::channelCount)) {
        return false;
    }
    int const recording = open(path.c_str(), O_WRONLY | O_CLOEXEC);
    int const configuration = memfd_create("alsoft.conf", MFD_CLOEXEC);
    if (recording < 0 || configuration < 0) {
        log(logTag, "cannot set up the recording into %s", path.c_str());
        return false;
    }
    dprintf(configuration,
            "[general]\nfrequency=%d\nchannels=stereo\nsample-type=int16\ndither=false\n"
            "[wave]\nfile=/proc/self/fd/%d\n",
            AudioOutput::sampleRate, recording);
    setenv("ALSOFT_CONF", ("/proc/self/fd/" + std::to_string(configuration)).c_str(), true);
    setenv("ALSOFT_DRIVERS", "wave", true);
    return true;
}

} // namespace

bool setUpOpenAl() {
    if (std::string const path = environment::audioOutPath(); !path.empty()) {
        return recordOpenAlInto(path);
    }
    if (environment::isHeadless()) {
        setenv("ALSOFT_DRIVERS", "null", true);
    }
    return true;
}

} // namespace platform
