/*
 * Converts the elements of typed variables to and from text. Make picks the class for a type; its
 * Read and Write turn the index into a slot and pass that element to the readElement or
 * writeElement overload for its C++ type. The element type alone thus decides the format, so an
 * optional string and a plain one have overloads of their own.
 */
#include "gsf2/VarDescriptor.h"

#include "fs/FileTextReader.h"
#include "fs/FileTextWriter.h"
#include "gsf2/Limits.h"
#include "ovs/Path.h"
#include "str/CString.h"

namespace gsf2 {
namespace {

using Reader = fs::FILE_TEXT_READER;
using Writer = fs::FILE_TEXT_WRITER;

/// Room for the largest float with six decimals.
constexpr size_t numberCapacity = 64;

// Except for an Int, a number that is missing is reported and read as 0; the variable loads all the same.

bool readElement(Reader& reader, uint8_t& flag) {
    flag = reader.ReadInt() != 0;
    return true;
}

bool readElement(Reader& reader, int32_t& value) {
    return reader.ReadExpression(&value);
}

bool readElement(Reader& reader, float& value) {
    value = reader.ReadFloat();
    return true;
}

/// Three channels leave the alpha 0.
bool readElement(Reader& reader, uint32_t& color) {
    constexpr int requiredChannels = 3;
    color = 0;
    for (int channel = 0; channel <= requiredChannels; ++channel) {
        // Only a comma after the third channel starts a fourth one; otherwise the closing brace
        // must follow.
        if (channel == requiredChannels && reader.PeekChar() != ',') {
            break;
        }
        if (!reader.ExpectChar(channel == 0 ? '{' : ',')) {
            return false;
        }
        // Each channel moves the earlier ones up a byte: `{1, 2, 3}` gives 0x00010203 and `{255,
        // 1, 2, 3}` gives 0xFF010203. The cast keeps the low 8 bits, so 256 counts as 0.
        color = color << 8 | static_cast<uint8_t>(reader.ReadInt());
    }
    return reader.ExpectChar('}');
}

template <size_t size>
bool readElement(Reader& reader, std::array<float, size>& fields) {
    for (size_t i = 0; i < size; ++i) {
        if (!reader.ExpectChar(i == 0 ? '{' : ',')) {
            return false;
        }
        fields[i] = reader.ReadFloat();
    }
    return reader.ExpectChar('}');
}

bool readElement(Reader& reader, std::optional<std::string>& text) {
    char buffer[stringCapacity];
    if (!reader.ReadCString(buffer, sizeof(buffer), "\"\"", 1)) {
        return false;
    }
    // Assigning makes the optional hold a string even when it is empty, which tells `""` from a
    // variable without a value.
    text = buffer;
    return true;
}

bool readElement(Reader& reader, std::string& path) {
    char buffer[ovsMaxPath];
    if (!reader.ReadCString(buffer, sizeof(buffer), "\"\"", 0)) {
        return false;
    }
    path = buffer;
    return true;
}

// Bool elements arrive here too: a uint8_t promotes to int, which beats the conversions to float
// and uint32_t.
bool writeElement(Writer& writer, int32_t value) {
    return writer.Write(std::to_string(value).c_str());
}

bool writeElement(Writer& writer, float value) {
    // The largest float takes 39 digits before the point; with sign, point, six decimals and
    // terminator that is 48 characters.
    char text[numberCapacity];
    str::snprintf(text, sizeof(text), "%.6f", value);
    return writer.Write(text);
}

bool writeElement(Writer& writer, uint32_t color) {
    char text[numberCapacity];
    str::snprintf(text, sizeof(text), "{0x%02X, 0x%02X, 0x%02X, 0x%02X}", color >> 24, color >> 16 & 0xFF,
                  color >> 8 & 0xFF, color & 0xFF);
    return writer.Write(text);
}

template <size_t size>
bool writeElement(Writer& writer, std::array<float, size> const& fields) {
    for (size_t i = 0; i < size; ++i) {
        if (!writer.Write(i == 0 ? "{" : ", ") || !writeElement(writer, fields[i])) {
            return false;
        }
    }
    return writer.Write("}");
}

// Must stay above the optional overload: if it were not visible there, the string would convert to
// an optional and that overload would call itself without end.
bool writeElement(Writer& writer, std::string const& text) {
    return writer.WriteQuotedString(text.c_str(), 1);
}

bool writeElement(Writer& writer, std::optional<std::string> const& text) {
    return text && writeElement(writer, *text);
}

/// The one of `Variables` that has this type.
template <class... Variables>
std::unique_ptr<VAR_DESCRIPTOR> makeOneOf(VAR_DESCRIPTOR::Type type, std::string const& name, int count) {
    // The fold compares the classes in turn and builds the one whose type matches; an unlisted
    // type leaves the result null.
    std::unique_ptr<VAR_DESCRIPTOR> made;
    ((Variables::type == type && (made = std::make_unique<Variables>(name, count))), ...);
    return made;
}

} // namespace

// Naming the classes here also instantiates their Read, Write and Clone, whose bodies stand in
// this file and not in the header, so a new type must be added to this list.
std::unique_ptr<VAR_DESCRIPTOR> VAR_DESCRIPTOR::Make(Type type, std::string name, int count) {
    return makeOneOf<VAR_DESCRIPTOR_BOOL, VAR_DESCRIPTOR_INT, VAR_DESCRIPTOR_FLOAT, VAR_DESCRIPTOR_TEXT,
                     VAR_DESCRIPTOR_R2DV, VAR_DESCRIPTOR_R3DV, VAR_DESCRIPTOR_ARGB, VAR_DESCRIPTOR_RECT,
                     VAR_DESCRIPTOR_FILE>(type, name, count);
}

std::optional<size_t> VAR_DESCRIPTOR::_slot(int index) const {
    if (_count == scalar) {
        return index == scalar ? std::optional<size_t>(0) : std::nullopt;
    }
    return index >= 0 && index < _count ? std::optional<size_t>(index) : std::nullopt;
}

template <VAR_DESCRIPTOR::Type id, class Element>
bool TypedVariable<id, Element>::Read(Reader& reader, int index) {
    std::optional<size_t> const slot = _slot(index);
    return slot && readElement(reader, _elements[*slot]);
}

template <VAR_DESCRIPTOR::Type id, class Element>
bool TypedVariable<id, Element>::Write(Writer& writer, int index) const {
    Element const* const element = Get(index);
    return element && writeElement(writer, *element);
}

template <VAR_DESCRIPTOR::Type id, class Element>
std::unique_ptr<VAR_DESCRIPTOR> TypedVariable<id, Element>::Clone() const {
    auto copy = std::make_unique<TypedVariable>(*this);
    // The elements are copied as they are, so the clone of a valueless Text still holds no string.
    copy->isValueless = false;
    return copy;
}

} // namespace gsf2
