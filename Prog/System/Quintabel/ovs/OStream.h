#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <type_traits>

namespace ovs {

/// Receives the text that a stream has formatted.
class OSTREAM_HDL {
public:
    virtual ~OSTREAM_HDL() = default;
    virtual void write(char const* text, size_t length) = 0;
};

/// A formatting text stream that never allocates. Flags stay until changed; a width holds for one output.
///
///     stream << ovs::hex << ovs::setw(8) << id << ovs::dec << " at " << position;
class OSTREAM_BASE {
public:
    enum Flag : uint32_t {
        BoolAlpha = 1, ///< "true" and "false" instead of 1 and 0
        UpperCase = 2, ///< of hexadecimal digits
        ShowBase = 4,  ///< "0x" before hexadecimal numbers
        ZeroPad = 8,   ///< hexadecimal numbers have at least eight digits
        Decimal = 16,
        Hexadecimal = 32, ///< counts only while Decimal is off
    };

    explicit OSTREAM_BASE(OSTREAM_HDL& sink) : _sink(&sink) {}

    uint32_t flags() const { return _flags; }
    void setFlags(uint32_t flags) { _flags = flags; }
    void setWidth(uint32_t width) { _width = width; }

    /// A null text prints "<NULL>".
    OSTREAM_BASE& operator<<(char const* text);
    OSTREAM_BASE& operator<<(std::string_view text);
    OSTREAM_BASE& operator<<(char character);
    OSTREAM_BASE& operator<<(bool value);
    OSTREAM_BASE& operator<<(int value);
    OSTREAM_BASE& operator<<(unsigned value);
    OSTREAM_BASE& operator<<(long value);
    OSTREAM_BASE& operator<<(unsigned long value);
    /// The `long long` forms are always decimal.
    OSTREAM_BASE& operator<<(long long value);
    OSTREAM_BASE& operator<<(unsigned long long value);
    OSTREAM_BASE& operator<<(double value);
    OSTREAM_BASE& operator<<(void const* address);
    OSTREAM_BASE& operator<<(OSTREAM_BASE& (*manipulator)(OSTREAM_BASE&)) { return manipulator(*this); }

    template <class Enum>
    requires std::is_enum_v<Enum> OSTREAM_BASE& operator<<(Enum value) {
        return *this << +static_cast<std::underlying_type_t<Enum>>(value);
    }

private:
    [[gnu::format(printf, 2, 3)]] OSTREAM_BASE& _writeNumber(char const* format, ...);

    OSTREAM_HDL* _sink;
    uint32_t _flags = Decimal;
    uint32_t _width = 0;
};

/// Right-aligns the next output in `width` columns.
OSTREAM_BASE& swfun(OSTREAM_BASE& stream, unsigned width);

OSTREAM_BASE& hex(OSTREAM_BASE& stream);
OSTREAM_BASE& dec(OSTREAM_BASE& stream);
/// Hexadecimal in the form 0x0000ABCD, as ids and signatures are shown.
OSTREAM_BASE& hexWord(OSTREAM_BASE& stream);
OSTREAM_BASE& boolalpha(OSTREAM_BASE& stream);

/// `swfun` as an insertion.
struct setw {
    explicit setw(unsigned columns) : width(columns) {}
    unsigned width;
};

inline OSTREAM_BASE& operator<<(OSTREAM_BASE& stream, setw manipulator) {
    return swfun(stream, manipulator.width);
}

} // namespace ovs
