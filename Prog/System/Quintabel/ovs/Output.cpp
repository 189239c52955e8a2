/*
 * Builds a report line from pieces and hands it, with its level, to the virtual `output` of the
 * concrete class. Streaming uses the one message inside each output: `begin` empties and opens it,
 * insertions append to it, and `Send` delivers and closes it. Numbers are formatted first and then
 * take the same path as text. The `print` overloads leave that message alone and join their pieces
 * in a buffer on the stack.
 */
#include "ovs/Output.h"

#include "ovs/Concat.h"

#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <utility>

namespace ovs {
namespace {

constexpr size_t printBufferSize = 4095;
constexpr size_t numberBufferSize = 64;

} // namespace

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(char const* text) {
    char const* piece = text ? text : "NULL";
    size_t const length = std::strlen(piece);
    // The strict comparison keeps a byte for the terminator: with 4090 characters used, a piece of
    // 5 still fits and one of 6 is dropped.
    if (_owner && _used + length < capacity) {
        std::memcpy(_text + _used, piece, length + 1);
        _used += length;
    }
    return *this;
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(bool value) {
    return *this << (value ? "true" : "false");
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(long value) {
    // The flag is only tested here; the unsigned overload that both casts lead to clears it. After
    // `Hex`, -1 shows as 0xFFFFFFFF.
    if (!_hexadecimal) {
        return _insertNumber("%li", value);
    }
    // A negative int shows its eight digits however wide long is.
    return std::in_range<int>(value) ? *this << static_cast<unsigned>(value)
                                     : *this << static_cast<unsigned long>(value);
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(unsigned long value) {
    // `Hex` counts for one integer. Text in between leaves it pending, so `Hex`, "id " and 10 give
    // "id 0x0000000A".
    return _insertNumber(std::exchange(_hexadecimal, false) ? "0x%08lX" : "%lu", value);
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(double value) {
    return _insertNumber("%.3f", value);
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(long double value) {
    return _insertNumber("%.3Lf", value);
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(void const* address) {
    return _insertNumber("%p", address);
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::operator<<(Control control) {
    if (_owner) {
        _hexadecimal = control == Hex;
        if (control == Send) {
            // The message closes before `output` runs, so further insertions are ignored until the
            // next `begin`. The text is passed in place, and that `begin` overwrites it.
            std::exchange(_owner, nullptr)->output(std::exchange(_level, MSG_NONE), _text);
        }
    }
    return *this;
}

OUTPUT::MESSAGE& OUTPUT::MESSAGE::_insertNumber(char const* format, ...) {
    char number[numberBufferSize];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(number, sizeof number, format, arguments);
    va_end(arguments);
    return *this << number;
}

OUTPUT::MESSAGE& OUTPUT::begin(int level) {
    // Opening again discards a message that was never sent.
    _message._owner = this;
    _message._hexadecimal = false;
    _message._level = level;
    _message._used = 0;
    _message._text[0] = '\0';
    return _message;
}

void OUTPUT::print(int level, char const* first, char const* second, char const* third, char const* fourth,
                   char const* fifth, char const* sixth, char const* seventh) {
    char line[printBufferSize];
    output(level, concatStrings(line, sizeof line, first, second, third, fourth, fifth, sixth, seventh));
}

void OUTPUT::print(int level, char const* before, int number, char const* after, char const* last) {
    char line[printBufferSize];
    output(level, concatStringsInt(line, sizeof line, before, number, after, last));
}

void OUTPUT::print(int level, char const* before, int first, char const* between, int second,
                   char const* after) {
    char line[printBufferSize];
    output(level, concatStringsInt(line, sizeof line, before, first, between, second, after));
}

void OUTPUT::print(int level, char const* before, double number, char const* after, char const* last) {
    char line[printBufferSize];
    output(level, concatStringsFloat(line, sizeof line, before, number, after, last));
}

void LogOutput::output(int level, char const* text) {
    if (level < MSG_INFO) {
        OVS_LOG(level, _module) << text;
    }
}

void ConsoleOutput::output(int, char const* text) {
    // The level is ignored, and `puts` adds the line break.
    std::puts(text);
}

} // namespace ovs
