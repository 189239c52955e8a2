/*
 * Turns values into text and passes it to a sink. Each insertion of a value ends in the
 * string_view operator, which alone pads, writes and resets the width, so a width applies to
 * numbers and texts alike. The flags select the number format and are changed by the manipulators.
 */
#include "ovs/OStream.h"

#include <algorithm>
#include <array>
#include <cstdarg>
#include <cstdio>

namespace ovs {
namespace {

constexpr size_t maxPadding = 127;
// The longest 64-bit values need 20 characters in decimal and 18 in hexadecimal with the prefix.
constexpr size_t numberBufferSize = 40;

constexpr auto blanks = [] {
    std::array<char, maxPadding> result{};
    result.fill(' ');
    return result;
}();

} // namespace

OSTREAM_BASE& OSTREAM_BASE::operator<<(std::string_view text) {
    if (_width > text.size()) {
        // A width of 8 and the text "abc" give 5 blanks. The cap is the length of the blanks
        // array, beyond which this would read past its end.
        _sink->write(blanks.data(), std::min<size_t>(_width - text.size(), maxPadding));
    }
    _sink->write(text.data(), text.size());
    _width = 0;
    return *this;
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(char const* text) {
    return *this << std::string_view(text ? text : "<NULL>");
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(char character) {
    return *this << std::string_view(&character, 1);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(bool value) {
    if (_flags & BoolAlpha) {
        return *this << (value ? "true" : "false");
    }
    return *this << static_cast<long>(value);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(int value) {
    // Widening first would show a negative number with sixteen hexadecimal digits where long has 64 bits.
    return (_flags & Decimal) ? *this << static_cast<long>(value) : *this << static_cast<unsigned>(value);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(unsigned value) {
    return *this << static_cast<unsigned long>(value);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(long value) {
    return (_flags & Decimal) ? _writeNumber("%ld", value) : *this << static_cast<unsigned long>(value);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(unsigned long value) {
    // Decimal wins when both bases are set. With neither, the empty text at the end prints no
    // digits but still uses up the width.
    if (_flags & Decimal) {
        return _writeNumber("%lu", value);
    }
    if (_flags & Hexadecimal) {
        char const* prefix = (_flags & ShowBase) ? "0x" : "";
        int const digits = (_flags & ZeroPad) ? 8 : 1;
        // The precision sets the least number of digits, so 0xABCD becomes 0000ABCD with ZeroPad.
        // The prefix is a separate string, which keeps its x small when the digits are upper case.
        return _writeNumber((_flags & UpperCase) ? "%s%.*lX" : "%s%.*lx", prefix, digits, value);
    }
    return *this << "";
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(long long value) {
    return _writeNumber("%lld", value);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(unsigned long long value) {
    return _writeNumber("%llu", value);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(double value) {
    return _writeNumber("%g", value);
}

OSTREAM_BASE& OSTREAM_BASE::operator<<(void const* address) {
    return _writeNumber("%p", address);
}

OSTREAM_BASE& OSTREAM_BASE::_writeNumber(char const* format, ...) {
    char text[numberBufferSize];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    return *this << text;
}

OSTREAM_BASE& swfun(OSTREAM_BASE& stream, unsigned width) {
    stream.setWidth(width);
    return stream;
}

OSTREAM_BASE& hex(OSTREAM_BASE& stream) {
    // Decimal must be cleared, as it would take precedence over Hexadecimal.
    stream.setFlags((stream.flags() & ~OSTREAM_BASE::Decimal) | OSTREAM_BASE::Hexadecimal);
    return stream;
}

OSTREAM_BASE& dec(OSTREAM_BASE& stream) {
    stream.setFlags((stream.flags() & ~OSTREAM_BASE::Hexadecimal) | OSTREAM_BASE::Decimal);
    return stream;
}

OSTREAM_BASE& hexWord(OSTREAM_BASE& stream) {
    // These three flags outlast a later dec, so a plain hex after that still prints in this form.
    stream.setFlags(stream.flags() | OSTREAM_BASE::UpperCase | OSTREAM_BASE::ShowBase |
                    OSTREAM_BASE::ZeroPad);
    return hex(stream);
}

OSTREAM_BASE& boolalpha(OSTREAM_BASE& stream) {
    stream.setFlags(stream.flags() | OSTREAM_BASE::BoolAlpha);
    return stream;
}

} // namespace ovs
