/*
 * Converts single-byte text by indexing a 256-entry table with each byte, and converts back by
 * searching that table for each unit. The UTF-8 variant has no table and leaves the work to
 * utf8Toutf16.
 */
#include "lang/LangCp.h"

#include <algorithm>

namespace ovs {
namespace {

constexpr size_t tableSize = 256;

} // namespace

int LANG_CP::toUnicode(char const* source, utils::Utf16* destination, unsigned capacity) const {
    if (!source || !destination || capacity == 0) {
        return -1;
    }
    unsigned count = 0;
    for (; count < capacity && source[count] != '\0'; ++count) {
        // char may be signed: without the cast, byte 0xE4 would then index the table at -28.
        destination[count] = _table[static_cast<unsigned char>(source[count])];
    }
    // When the text fills the buffer, the terminator replaces the last character: `abcd` with a
    // capacity of 4 leaves `abc` and answers 4.
    destination[std::min(count, capacity - 1)] = 0;
    destination[capacity - 1] = 0;
    return static_cast<int>(count);
}

int LANG_CP::fromUnicode(utils::Utf16 const* source, char* destination, unsigned capacity) const {
    if (!source || !destination || capacity == 0) {
        return 0;
    }
    unsigned count = 0;
    for (; count < capacity && source[count] != 0; ++count) {
        // The search takes the lowest byte that has the unit; a miss yields 256 and so the default
        // character.
        size_t const byte = std::find(_table, _table + tableSize, source[count]) - _table;
        destination[count] = byte < tableSize ? static_cast<char>(byte) : _defaultChar;
    }
    destination[std::min(count, capacity - 1)] = '\0';
    destination[capacity - 1] = '\0';
    return static_cast<int>(count);
}

int LANG_UTF16::toUnicode(char const* source, utils::Utf16* destination, unsigned capacity) const {
    if (!source || !destination || capacity == 0) {
        return -1;
    }
    utils::utf8Toutf16(source, destination, capacity);
    return static_cast<int>(std::find(destination, destination + capacity, 0) - destination);
}

} // namespace ovs
