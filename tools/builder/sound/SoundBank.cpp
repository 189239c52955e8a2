/*
 * Collects sounds and builds the three files of a game's sound from them. Each added sound gets a
 * header object in one image and its data in the shared chunks, and the index that comes back is
 * its place in the header table. files() makes that table, lays out the project in a second image,
 * and turns both into bytes.
 */
#include "tools/builder/sound/SoundBank.h"

#include "tools/builder/DataFile.h"
#include "tools/builder/sound/ProjectWriter.h"

namespace builder {

using namespace sound2;

SoundNode& SoundNode::addSound(std::string childName, uint16_t sound, int passCount) {
    SoundNode& child = add(Sound, std::move(childName));
    child.headerIndex = sound;
    child.passes = passCount;
    return child;
}

SoundBank::SoundBank() : _headers(_headersImage.add<SoundHeaders>()) {}

uint16_t SoundBank::addPcm(Samples const& samples) {
    auto& sound = _headersImage.add<SoundDataWAV>();
    sound.compression = SoundData::RawPcm;
    sound.bitsPerSample = 16;
    return _addSound(sound, std::as_bytes(std::span(samples.values)), samples);
}

uint16_t SoundBank::addOgg(Bytes const& stream, Samples const& format) {
    auto& sound = _headersImage.add<SoundDataOgg>();
    sound.compression = SoundData::OggVorbis;
    // The start of the stream is kept in the header object and only the rest goes into the chunks.
    // A stream that fits in oggHeader leaves nothing for them.
    sound.oggHeaderSize = std::min(stream.size(), sizeof(sound.oggHeader));
    std::copy_n(stream.begin(), sound.oggHeaderSize, sound.oggHeader);
    return _addSound(sound, std::span(stream).subspan(sound.oggHeaderSize), format);
}

uint16_t SoundBank::_addSound(SoundData& sound, std::span<std::byte const> bytes, Samples const& format) {
    sound.channels = format.channels;
    sound.sampleRate = format.sampleRate;
    // Every sound starts on a chunk boundary. _chunks is a whole number of chunks long between
    // calls, so this division is exact, and the resize below keeps it so by padding the last
    // chunk.
    sound.place(_chunks.size() / streamChunkSize, bytes.size());
    _chunks.insert(_chunks.end(), bytes.begin(), bytes.end());
    _chunks.resize(size_t{sound.end} * streamChunkSize);
    _sounds.push_back(&sound);
    return _sounds.size() - 1;
}

std::map<std::string, Bytes> SoundBank::files(std::function<void(Image&, SoundProject&)> const& adjust) {
    // The table has one entry for each sound, so it can only be made once they have all been
    // added.
    auto const table = _headersImage.makeArray(_headers.sounds, _sounds.size());
    for (size_t index = 0; index < table.size(); ++index) {
        _headersImage.link(table[index], _sounds[index]);
    }

    Image projectImage;
    SoundProject& project = writeSoundProject(*this, projectImage);
    if (adjust) {
        adjust(projectImage, project);
    }
    return {{chunksPath, _chunks},
            {headersPath, dataFile(headersPath, _headersImage)},
            {projectPath, dataFile(projectPath, projectImage)}};
}

} // namespace builder
