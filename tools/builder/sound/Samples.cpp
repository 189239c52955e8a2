/*
 * Makes samples from a function of time, and compresses samples with the oggenc program. A tone is
 * a sine run through synthesise; encodeOgg pipes its samples into oggenc and reads the result back
 * from a temporary file.
 */
#include "tools/builder/sound/Samples.h"

#include "cstl/Saturate.h"

#include <cmath>
#include <cstdio>
#include <memory>
#include <numbers>

namespace builder {

Samples synthesise(double seconds, std::function<double(double)> const& wave, uint32_t sampleRate) {
    // Half a second at a rate of 44100 gives 22050 samples.
    Samples samples{std::vector<int16_t>(std::lround(seconds * sampleRate)), 1, sampleRate};
    for (size_t index = 0; index < samples.values.size(); ++index) {
        // A level beyond -1 to 1 is clamped instead of wrapping round.
        samples.values[index] =
            cstl::saturate<int16_t>(wave(static_cast<double>(index) / sampleRate) * INT16_MAX);
    }
    return samples;
}

double sine(double hertz, double time) {
    return std::sin(2 * std::numbers::pi * hertz * time);
}

Samples tone(double hertz, double amplitude, double seconds) {
    return synthesise(seconds, [=](double time) { return amplitude * sine(hertz, time); });
}

Bytes encodeOgg(Samples const& samples, int quality, int serial) {
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> const output(std::tmpfile(), std::fclose);
    if (!output) {
        fail("cannot create a temporary file");
    }
    // The pipe from popen only carries the samples in, so the result goes to the temporary file,
    // whose descriptor the child inherits. Without a given serial oggenc would pick a random one,
    // and the bytes would differ from run to run.
    std::string const command = "oggenc --quiet --serial=" + std::to_string(serial) +
                                " --raw --raw-chan=" + std::to_string(samples.channels) +
                                " --raw-rate=" + std::to_string(samples.sampleRate) +
                                " --quality=" + std::to_string(quality) + " - >/dev/fd/" +
                                std::to_string(fileno(output.get()));
    std::FILE* const encoder = popen(command.c_str(), "w");
    if (!encoder) {
        fail("cannot start oggenc");
    }
    std::fwrite(samples.values.data(), sizeof(int16_t), samples.values.size(), encoder);
    // pclose waits for oggenc to exit, so the file is complete before its size is taken.
    if (pclose(encoder) != 0) {
        fail("oggenc failed");
    }

    std::fseek(output.get(), 0, SEEK_END);
    Bytes file(std::ftell(output.get()));
    std::rewind(output.get());
    if (std::fread(file.data(), 1, file.size(), output.get()) != file.size()) {
        fail("cannot read what oggenc wrote");
    }
    return file;
}

} // namespace builder
