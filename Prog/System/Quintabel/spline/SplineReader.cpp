/*
 * Loads a spline from a chunked binary file. The parser passes the file's header chunks, then
 * reads a single entry, whose type chunk has to come before its key list because the type decides
 * how a key is laid out. All steps share `_header`, which holds the chunk header read last, and
 * stop at the first failed read. The result is null unless the whole entry was read and gave keys.
 */
#include "spline/SplineReader.h"

#include "fs/System.h"
#include "ovs/Log.h"
#include "spline/SplineFormat.h"

#include <optional>

namespace math::spline {
namespace {

constexpr char logChannel[] = "loadSplineFromStream";
// A uniform key is the smallest, with a single float after its header; the other types store more.
constexpr uint32_t smallestKeyEntrySize = fs::TioChunkHeader::shortSize + sizeof(float);

class SplineParser {
public:
    explicit SplineParser(fs::FILE_TIO_CHUNK_READER& reader) : _reader(reader) {}

    std::unique_ptr<KeySpline> parse() {
        // The order matters, as each step goes on from where the one before left the reader. A
        // file that ends after its header gives null without an error of its own.
        bool const hasKeys = _readFileHeader() && !_reader.IsEOF() && _readEntry() && !_spline.keys.empty();
        return hasKeys ? std::make_unique<KeySpline>(std::move(_spline)) : nullptr;
    }

private:
    bool _readFileHeader();
    bool _readEntry();
    bool _readEntryChunk();
    bool _readKeyList(uint32_t count);
    bool _readKey(uint32_t index);

    bool _readHeader() { return _require(_reader.ReadHeader(&_header)); }
    bool _read(uint32_t& value) { return _require(_reader.ReadDWord(&value) == sizeof(value)); }
    bool _read(float& value) { return _require(_reader.ReadFloat(&value) == sizeof(value)); }
    bool _checkEnd() {
        // An end behind the reader would send `_skipChunk` backwards, and the loops could then
        // read the same chunks forever.
        return _require(_header.end >= _reader.Tell() && _header.end <= _reader.GetFileSize());
    }
    bool _skipChunk() { return _checkEnd() && _reader.Seek(_header.end, fs::FS_SEEK_SET) == _header.end; }

    bool _require(bool isSound) {
        if (!isSound) {
            OVS_LOG_ERROR(logChannel) << "Spline file is cut short or corrupted at offset " << _reader.Tell();
        }
        return isSound;
    }

    fs::FILE_TIO_CHUNK_READER& _reader;
    fs::TioChunkHeader _header;
    // Empty until the entry's type chunk has been read.
    std::optional<uint32_t> _type;
    KeySpline _spline;
};

bool SplineParser::_readFileHeader() {
    _reader.ReadHeader(&_header);
    if (_header.tag != format::FileHeader && _header.tag != format::FloatFileHeader) {
        OVS_LOG_ERROR(logChannel) << "Wrong file signature " << _header.tag
                                  << ": file is corrupted or not .SB format";
        return false;
    }
    uint32_t version = 0;
    char name[256];
    if (!_read(version)) {
        return false;
    }
    _reader.ReadStringChunk(format::FileName, name, sizeof(name));

    while (!_reader.IsEOF()) {
        uint64_t const start = _reader.Tell();
        if (!_readHeader()) {
            return false;
        }
        // `FileName`, 0x4802, has the flag and `Entry`, 0x9200, doesn't. The first chunk without
        // it is given back, because `_readEntry` reads its header again.
        if (!(_header.tag & format::headerChunkFlag)) {
            _reader.Seek(start, fs::FS_SEEK_SET);
            break;
        }
        if (!_skipChunk()) {
            return false;
        }
    }
    return true;
}

bool SplineParser::_readEntry() {
    if (!_reader.ReadHeader(&_header) || _header.tag != format::Entry ||
        _header.extra != format::entrySignature) {
        OVS_LOG_ERROR(logChannel) << "Wrong entry chunk definition";
        return false;
    }
    // Kept apart, since each chunk inside the entry overwrites `_header`.
    uint32_t const end = _header.end;
    bool isSound = _checkEnd();
    while (isSound && _reader.Tell() < end) {
        isSound = _readHeader() && _readEntryChunk();
    }
    return isSound;
}

bool SplineParser::_readEntryChunk() {
    uint32_t unused = 0;
    switch (_header.tag) {
    case format::OldStyleSpline:
        OVS_LOG_ERROR(logChannel) << "Old style spline - unsupported";
        // Not a failure by itself: the entry is read on, and the load gives null only if no keys
        // turn up.
        return _skipChunk();
    case format::Type:
        return _read(_type.emplace());
    case format::ValueDimension:
    case format::ArgumentDimension:
    case format::Flags:
    case format::KeySize:
        // The value isn't used, but reading it brings the reader to the next chunk.
        return _read(unused);
    case format::KeyList:
        if (!_type) {
            OVS_LOG_ERROR(logChannel) << "Unknown R3D spline type";
            return true; // Its entries are skipped one by one.
        }
        return _readKeyList(_header.extra);
    default:
        // Key entries end up here too when their list came before the type.
        return _skipChunk();
    }
}

bool SplineParser::_readKeyList(uint32_t count) {
    // Checked before the keys are allocated, so that a corrupt count can't ask for more of them
    // than the rest of the file could hold.
    if (!_require(count != 0 && count <= (_reader.GetFileSize() - _reader.Tell()) / smallestKeyEntrySize)) {
        return false;
    }
    // A further list in the same entry replaces the keys of the one before.
    _spline.keys.assign(count, {});
    for (uint32_t i = 0; i < count; ++i) {
        if (!_readHeader()) {
            return false;
        }
        if (_header.tag != format::KeyEntry) {
            OVS_LOG_ERROR(logChannel) << "Wrong MODB_SPL_KEYENTRY chunk definition";
            return _skipChunk();
        }
        if (!_readKey(i)) {
            return false;
        }
    }
    return true;
}

bool SplineParser::_readKey(uint32_t index) {
    KeySpline::Key& key = _spline.keys[index];
    uint32_t unused = 0;
    switch (*_type) {
    case format::UniformKeys:
        // Five keys get the times 0, 0.25, 0.5, 0.75 and 1. A single key gets 0 / 0, which does no
        // harm because `evaluate` doesn't look at the time of a lone key.
        key.time = static_cast<float>(index) / static_cast<float>(_spline.keys.size() - 1);
        return _read(key.value);
    case format::SteppedKeys:
    case format::LinearKeys:
        key.mode = _type == format::SteppedKeys ? KeySpline::Hold : KeySpline::Linear;
        // A key of these types begins with a number that isn't used, followed by its time and
        // value.
        return _read(unused) && _read(key.time) && _read(key.value);
    default:
        OVS_LOG_ERROR(logChannel) << "Unsupported spline type " << *_type;
        // Unlike an unknown chunk, an unknown type ends the load, as the size of its keys isn't
        // known.
        return false;
    }
}

} // namespace

// `operation` is the log channel, so a failure to open shows up under the caller's name.
fs::FILE_TIO_CHUNK_READER* openSplineFile(char const* path, char const* operation) {
    fs::FILE_STREAM* const file =
        fs::System::OpenFile(path, fs::OPEN_FILE_READ, fs::OPEN_FILE_SHARE_READ, fs::OPEN_FILE_OPENEXIST);
    if (!file) {
        OVS_LOG_ERROR(operation) << "Failed to open spline file " << path;
        return nullptr;
    }
    auto* const reader = fs::FILE_TIO_CHUNK_READER::Wrap(file);
    if (!reader) {
        // Without a reader nobody else would get to close the file.
        file->Close();
    }
    return reader;
}

} // namespace math::spline

std::unique_ptr<math::spline::KeySpline> loadSplineFromStream(fs::FILE_TIO_CHUNK_READER* reader) {
    // Takes over the reader whatever the parse gives, so callers such as `loadSplineBin` don't
    // touch it afterwards.
    fs::Closing<fs::FILE_TIO_CHUNK_READER> const owner(reader);
    return reader ? math::spline::SplineParser(*reader).parse() : nullptr;
}

std::unique_ptr<math::spline::KeySpline> loadSplineBin(char const* path) {
    return loadSplineFromStream(math::spline::openSplineFile(path, "loadSplineBin"));
}
