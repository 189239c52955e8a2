/*
 * Holds a text file in memory as a sorted map of sections, each a sorted map of keys and values in
 * UTF-8. `Construct` fills it through `_parse`, the calls that add, set or remove work on the maps
 * alone and note the change, and `Flush` writes everything back through `replaceFile`. `unescaped`
 * must undo whatever `escaped` does, or names and values would change from one run to the next.
 * Changes that aren't flushed are lost with the object.
 */
#include "platform/io/Registry.h"

#include "platform/base/Log.h"
#include "platform/base/Parsing.h"
#include "platform/io/File.h"
#include "platform/io/Paths.h"

#include <cerrno>
#include <cstring>

namespace Tizen::Io {

using Base::String;

namespace {

/// Writes as "\xNN" whatever the parser would take for something else.
std::string escaped(std::string_view text, std::string_view reserved) {
    constexpr char digits[] = "0123456789ABCDEF";
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        auto const byte = static_cast<unsigned char>(text[i]);
        // The parser trims names and values at both ends, so blanks there need escaping, while
        // those inside can stay.
        bool const isOuterBlank = byte == ' ' && (i == 0 || i + 1 == text.size());
        if (byte < ' ' || byte == '\\' || isOuterBlank || reserved.find(text[i]) != std::string_view::npos) {
            // A newline, byte 10, becomes "\x0A": 10 >> 4 is 0, and 10 & 15 is 10, the digit A.
            out += {'\\', 'x', digits[byte >> 4], digits[byte & 15]};
        } else {
            out += text[i];
        }
    }
    return out;
}

/// Also reads "\n", for files written by hand.
std::string unescaped(std::string_view text) {
    std::string out;
    for (text = platform::trimmed(text); !text.empty();) {
        auto const byte = text.starts_with("\\x")
                              ? platform::parseNumber<unsigned char>(text.substr(2, 2), 16)
                              : std::nullopt;
        // The size test turns down a cut-off "\x4" at the end, whose single digit could still
        // parse. What is no escape is taken literally, backslash included.
        if (byte && text.size() >= 4) {
            out += static_cast<char>(*byte);
            text.remove_prefix(4);
        } else if (text.starts_with("\\n")) {
            out += '\n';
            text.remove_prefix(2);
        } else {
            out += text.front();
            text.remove_prefix(1);
        }
    }
    return out;
}

} // namespace

result Registry::Construct(String const& path, bool createIfMissing) {
    // Cleared first, so that after a failure `Flush` answers `InvalidState` and can't write to the
    // former file.
    _path.clear();
    _sections.clear();
    std::string const file = platform::hostPath(path);
    if (!File::IsFileExist(path)) {
        if (!createIfMissing) {
            return Result::FileNotFound;
        }
        // If this fails, the read below finds no file and reports it.
        platform::replaceFile(file, "");
    }
    auto const text = platform::readWholeFile(file);
    if (!text) {
        platform::log(platform::logTag, "cannot open %s", file.c_str());
        return Result::IoError;
    }
    _path = file;
    _parse(*text);
    return Result::Success;
}

Base::Collection::ArrayListT<String> Registry::GetAllSectionNamesN() const {
    Base::Collection::ArrayListT<String> names;
    for (auto const& section : _sections) {
        names.Add(section.first);
    }
    return names;
}

result Registry::AddSection(String const& section) {
    if (section.IsEmpty()) {
        return Result::InvalidArgument;
    }
    if (!_sections.try_emplace(section.ToUtf8()).second) {
        return Result::KeyAlreadyExists;
    }
    _isChanged = true;
    return Result::Success;
}

result Registry::GetValue(String const& section, String const& key, String& value) const {
    if (key.IsEmpty()) {
        return Result::InvalidArgument;
    }
    auto const entries = _sections.find(section.ToUtf8());
    if (entries == _sections.end()) {
        return Result::ObjectNotFound;
    }
    auto const entry = entries->second.find(key.ToUtf8());
    if (entry == entries->second.end()) {
        return Result::KeyNotFound;
    }
    value = entry->second;
    return Result::Success;
}

result Registry::SetValue(String const& section, String const& key, String const& value) {
    String old;
    result const found = GetValue(section, key, old);
    // An equal value leaves `_isChanged` alone, which can spare `Flush` a write.
    if (!IsFailed(found) && old != value) {
        _sections[section.ToUtf8()][key.ToUtf8()] = value.ToUtf8();
        _isChanged = true;
    }
    return found;
}

result Registry::AddValue(String const& section, String const& key, String const& value) {
    String old;
    result const found = GetValue(section, key, old);
    // `KeyNotFound` is the one answer to go on with: the section exists and the key is free.
    if (found != Result::KeyNotFound) {
        return IsFailed(found) ? found : Result::KeyAlreadyExists;
    }
    _sections[section.ToUtf8()][key.ToUtf8()] = value.ToUtf8();
    _isChanged = true;
    return Result::Success;
}

result Registry::RemoveValue(String const& section, String const& key) {
    String old;
    result const found = GetValue(section, key, old);
    if (!IsFailed(found)) {
        // The section stays even when this was its last entry, and `Flush` then writes a bare
        // heading.
        _sections[section.ToUtf8()].erase(key.ToUtf8());
        _isChanged = true;
    }
    return found;
}

result Registry::Flush() {
    if (_path.empty()) {
        return Result::InvalidState;
    }
    if (!_isChanged) {
        return Result::Success;
    }
    // The text is built from the maps alone, in the order of the names, so comments and damaged
    // lines of the old file disappear.
    std::string text;
    for (auto const& [name, entries] : _sections) {
        text += "[" + escaped(name, "") + "]\n";
        for (auto const& [key, value] : entries) {
            // In a key, '=' would end it early, and a leading '[' or '#' could make the line a
            // heading or a comment. A value may hold them all, as the parser splits at the first
            // '='.
            text += escaped(key, "=[#") + "=" + escaped(value, "") + "\n";
        }
    }
    if (platform::replaceFile(_path, text) != platform::Replacement::Done) {
        platform::log(platform::logTag, "cannot save %s", _path.c_str());
        return Result::IoError;
    }
    // Cleared only after success, so that a failed save can be tried again.
    _isChanged = false;
    return Result::Success;
}

void Registry::_parse(std::string_view text) {
    // A repeated heading goes on with the section it names, and a repeated key keeps its last
    // value. The pointer stays valid while sections are added, since the entries of a std::map
    // don't move.
    Section* section = nullptr;
    int firstDamagedLine = 0;
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = platform::trimmed(platform::takeUntil(text, "\n"));
        if (line.empty() || line.starts_with('#')) {
            continue;
        }
        bool isGood = false;
        size_t const equals = line.find('=');
        if (line.starts_with('[') && line.ends_with(']')) {
            std::string_view const name = platform::trimmed(line.substr(1, line.size() - 2));
            // The lines under a heading without a name belong nowhere.
            section = name.empty() ? nullptr : &_sections[unescaped(name)];
            isGood = section;
        } else if (section && equals != 0 && equals != std::string_view::npos) {
            (*section)[unescaped(line.substr(0, equals))] = unescaped(line.substr(equals + 1));
            isGood = true;
        }
        if (!isGood && firstDamagedLine == 0) {
            firstDamagedLine = number;
        }
    }
    if (firstDamagedLine != 0) {
        platform::log(platform::logTag, "%s is damaged, first in line %d; the damaged lines are ignored",
                      _path.c_str(), firstDamagedLine);
    }
}

} // namespace Tizen::Io
