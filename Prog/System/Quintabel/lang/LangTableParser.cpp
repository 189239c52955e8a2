#include "lang/LangTableParser.h"

#include "ovs/Path.h"

namespace ovs {
namespace {

using namespace langtable;
using utils::Utf16;

constexpr size_t maxNarrowNameSize = 1024;

/// How many times the length of their file its texts may add up to. Real ones hardly ever overlap.
constexpr size_t maxOverlap = 100;

} // namespace

bool LangTableParser::parse() {
    while (!_reader.atEnd()) {
        if (!_readChunk() || !_reader.ok()) {
            return false;
        }
        if (!_isOldFormat) {
            _reader.skipPadding(chunkAlignment);
        }
    }
    if (_out.name.empty() || _out.entries.empty()) {
        return false;
    }
    if (_isOldFormat) {
        std::ranges::stable_sort(_out.entries, {}, &LANG_TABLE::Entry::key);
        return true;
    }
    return _unscrambleWideTexts();
}

bool LangTableParser::_readChunk() {
    auto const tag = _reader.read<uint32_t>();
    auto const size = _reader.read<uint32_t>();
    switch (tag) {
    case cipherTag:
        _keys.key = _reader.read<uint32_t>();
        _keys.step = _reader.read<uint32_t>();
        return size == cipherChunkSize;
    case headerTag:
        _out.version = _reader.read<uint32_t>();
        if (_out.version < firstWideVersion) {
            _isOldFormat = true;
            // Entries read so far would be of the other format.
            return size == headerChunkSize && _codePage && _out.entries.empty();
        }
        return size == headerChunkSize;
    case nameTag:
        return size >= chunkHeadSize && (_isOldFormat ? _readNarrowName() : _readWideName());
    case dataTag:
        return _isOldFormat ? _readNarrowEntries() : _reader.skip(size);
    case mapTag:
        return !_isOldFormat && _readMap();
    default:
        return false;
    }
}

bool LangTableParser::_readWideName() {
    _out.name.clear();
    do {
        _out.name.push_back(_keys.apply(_reader.read<Utf16>()));
    } while (_reader.ok() && _out.name.back() != 0);
    if (_out.name.front() != 0) {
        return true;
    }
    char fileName[ovsMaxPath];
    return ovsPathGetFileName(fileName, _path) && ovsPathChangeExtension(fileName, nullptr) &&
           _setName(fileName);
}

bool LangTableParser::_readNarrowName() {
    char name[maxNarrowNameSize];
    for (char& character : name) {
        character = _keys.apply(_reader.read<char>());
        if (character == '\0') {
            return _setName(name);
        }
    }
    return false;
}

bool LangTableParser::_setName(char const* text) {
    _out.name.resize(std::strlen(text) + 1);
    return _codePage &&
           _codePage->toUnicode(text, _out.name.data(), static_cast<unsigned>(_out.name.size())) >= 0;
}

bool LangTableParser::_readMap() {
    auto const count = _reader.read<uint32_t>();
    if (_reader.read<uint32_t>() != mapEntrySize || count > _reader.remaining() / mapEntrySize) {
        return false;
    }
    _out.entries.resize(count);
    for (LANG_TABLE::Entry& entry : _out.entries) {
        entry.id = _reader.read<uint32_t>();
        entry.second = _reader.read<uint32_t>();
        auto const offset = _reader.read<uint32_t>();
        if (offset % sizeof(Utf16) != 0) {
            return false;
        }
        entry.text = offset / sizeof(Utf16);
    }
    return true;
}

bool LangTableParser::_readNarrowEntries() {
    bool const hasSecondWord = _out.version >> 16 != 1;
    _out.entries.clear();
    for (auto left = _reader.read<uint32_t>(); left > 0 && _reader.ok(); --left) {
        auto const id = _reader.read<uint32_t>();
        uint32_t const second = hasSecondWord ? _reader.read<uint32_t>() : 0;
        std::string text(_reader.readText(_reader.read<uint16_t>()));
        for (char& character : text) {
            character = _keys.apply(character);
            if (character == '\0') {
                break;
            }
        }
        // The stored length counts the terminator, so the conversion ends the text inside it.
        size_t const start = _out.units.size();
        _out.units.resize(start + text.size() + 1);
        _codePage->toUnicode(text.c_str(), &_out.units[start], static_cast<unsigned>(text.size()));
        _out.entries.push_back({id, second, start});
    }
    return true;
}

bool LangTableParser::_unscrambleWideTexts() {
    // The extra unit ends every text, even one whose own terminator an overlapping text has scrambled again.
    size_t const unitCount = _file.size() / sizeof(Utf16);
    _out.units.resize(unitCount + 1);
    std::memcpy(_out.units.data(), _file.data(), unitCount * sizeof(Utf16));

    size_t unitsLeft = unitCount * maxOverlap;
    for (LANG_TABLE::Entry const& entry : _out.entries) {
        for (size_t i = entry.text;; ++i, --unitsLeft) {
            if (i >= unitCount || unitsLeft == 0) {
                return false;
            }
            _out.units[i] = _keys.apply(_out.units[i]);
            if (_out.units[i] == 0) {
                break;
            }
        }
    }
    return true;
}

} // namespace ovs
