#include "gsf2/GsfTextReader.h"

#include "gsf2/Limits.h"
#include "gsf2/SystemRoot.h"
#include "ovs/Path.h"

#include <algorithm>

namespace gsf2 {

_GSF_TEXT_READER::_GSF_TEXT_READER(fs::FILE_TEXT_READER& reader, SYSTEM_ROOT& root)
    : FILE_TEXT_READER_C(reader.GetName(), reader.ReleaseStream(), &reader), _root(root) {}

fs::Closing<_GSF_TEXT_READER> _GSF_TEXT_READER::Wrap(fs::FILE_TEXT_READER& reader, SYSTEM_ROOT& root) {
    return fs::Closing<_GSF_TEXT_READER>(new _GSF_TEXT_READER(reader, root));
}

bool _GSF_TEXT_READER::ReadLine(bool skipEmpty) {
    // Taken before the line is read, so errors raised by reading it lie above this mark.
    _harmlessErrors = GetErrorCount();
    return FILE_TEXT_READER_C::ReadLine(skipEmpty);
}

// Returns false in every case, so a caller can write `check || Refuse(...)`.
bool _GSF_TEXT_READER::Refuse(char const* first, char const* second, char const* third, char const* fourth) {
    print(ovs::MSG_ERROR, first, second, third, fourth);
    return false;
}

bool _GSF_TEXT_READER::Accept(char character) {
    // Reads only after the peek has matched, so another character is left for the next attempt.
    return PeekChar() == character && ReadChar() == character;
}

bool _GSF_TEXT_READER::ReadWord(std::string& word, size_t capacity) {
    char buffer[nameCapacity];
    // A capacity above the buffer is cut down to it. The word is emptied on failure, which callers
    // that ignore the result depend on.
    bool const found = ReadKeyword(buffer, static_cast<int>(std::min(capacity, sizeof(buffer))));
    word = found ? buffer : "";
    return found;
}

bool _GSF_TEXT_READER::ReadQuoted(std::string& text, size_t capacity) {
    char buffer[stringCapacity];
    bool const found =
        ReadString(buffer, static_cast<unsigned>(std::min(capacity, sizeof(buffer))), "\"\"", 0);
    text = found ? buffer : "";
    return found;
}

bool _GSF_TEXT_READER::ProcessPragma() {
    if (!_runPragma()) {
        return false;
    }
    _harmlessErrors = GetErrorCount();
    return true;
}

bool _GSF_TEXT_READER::_runPragma() {
    std::string pragma;
    std::string path;
    if (!ReadWord(pragma, keywordCapacity)) {
        return false;
    }
    if (pragma == "forceinclude") {
        if (_readPragmaPath(path)) {
            _root.SetForceInclude(path.c_str(), GetName());
        }
        return true;
    }
    if (pragma == "includedir") {
        if (_readPragmaPath(path)) {
            _root.AddIncludeDir(path.c_str(), GetName());
        }
        return true;
    }
    return pragma == "globaldefine" || FILE_TEXT_READER_C::ProcessPragma();
}

bool _GSF_TEXT_READER::_readPragmaPath(std::string& path) {
    return ExpectChar('(') && ReadQuoted(path, ovsMaxPath) && ExpectChar(')');
}

} // namespace gsf2
