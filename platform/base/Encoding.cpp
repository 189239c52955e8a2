/*
 * Converts strings to byte buffers and back, as UTF-8 or as UTF-16 code units copied from memory.
 * The choice made in GetEncodingN decides the path in both directions. For UTF-8, each direction
 * converts its result back and compares, which is how it notices input that can't be represented
 * exactly.
 */
#include "platform/base/Encoding.h"

#include <bit>
#include <cstring>

namespace Tizen::Text {

using Base::ByteBuffer;
using Base::String;

static_assert(std::endian::native == std::endian::little, "code units are copied as they lie in memory");

namespace {

template <typename Unit>
std::unique_ptr<ByteBuffer> terminatedCopy(std::basic_string<Unit> const& text) {
    auto buffer = std::make_unique<ByteBuffer>();
    int const length = static_cast<int>(text.size() * sizeof(Unit));
    // The capacity is one unit more than the length, and that unit stays zero as the terminator.
    // "hi" in UTF-16 gives limit 4 and capacity 6.
    buffer->Construct(text.data(), 0, length, length + static_cast<int>(sizeof(Unit)));
    return buffer;
}

} // namespace

std::unique_ptr<Encoding> Encoding::GetEncodingN(String const& name) {
    if (name != "UTF-8" && name != "UTF-16LE") {
        return nullptr;
    }
    auto encoding = std::make_unique<Encoding>();
    encoding->_isUtf16 = name == "UTF-16LE";
    return encoding;
}

std::unique_ptr<ByteBuffer> Encoding::GetBytesN(String const& text) const {
    if (_isUtf16) {
        return terminatedCopy(text.GetUnits());
    }
    std::string const utf8 = text.ToUtf8();
    return String(utf8) == text ? terminatedCopy(utf8) : nullptr;
}

result Encoding::GetString(ByteBuffer const& bytes, String& text) const {
    std::string const encoded(bytes.GetPointer(), bytes.GetPointer() + bytes.GetLimit());
    if (_isUtf16) {
        // Each unit takes two bytes, so five bytes, for example, can't be whole units.
        if (encoded.size() % sizeof(char16_t) != 0) {
            return Result::InvalidFormat;
        }
        std::u16string units(encoded.size() / sizeof(char16_t), u'\0');
        std::memcpy(units.data(), encoded.data(), encoded.size());
        text = String(std::move(units));
        return Result::Success;
    }
    String const decoded(encoded);
    // Malformed bytes don't survive the round trip unchanged. The caller's text is assigned only
    // after this test.
    if (decoded.ToUtf8() != encoded) {
        return Result::InvalidFormat;
    }
    text = decoded;
    return Result::Success;
}

} // namespace Tizen::Text
