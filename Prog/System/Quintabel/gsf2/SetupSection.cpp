/*
 * Parses lines such as `Int Lives[2] = {3, 5}` into typed variables, answers lookups by type and
 * name, and writes the list back in aligned columns. Reading a line first takes the declaration,
 * which creates a variable with zero or empty elements, then fills these one index at a time, and
 * stores the variable last. Scalars and arrays share the same path, a scalar using the index -1.
 * The typed getters go through FindVariable, so they match the type as well as the name.
 */
#include "gsf2/SetupSection.h"

#include "fs/FileTextWriter.h"
#include "gsf2/GsfTextReader.h"
#include "gsf2/Limits.h"
#include "str/CString.h"

#include <algorithm>
#include <cstring>

namespace gsf2 {
namespace {

struct TypeKeyword {
    char const* word;
    VAR_DESCRIPTOR::Type type;
};

/// A type is written with its first keyword.
constexpr TypeKeyword typeKeywords[] = {
    {"Bool", VAR_DESCRIPTOR::Bool}, {"Int", VAR_DESCRIPTOR::Int},    {"Float", VAR_DESCRIPTOR::Float},
    {"Text", VAR_DESCRIPTOR::Text}, {"TextC", VAR_DESCRIPTOR::Text}, {"R2DV", VAR_DESCRIPTOR::R2DV},
    {"R3DV", VAR_DESCRIPTOR::R3DV}, {"ARGB", VAR_DESCRIPTOR::ARGB},  {"RGB", VAR_DESCRIPTOR::ARGB},
    {"Rect", VAR_DESCRIPTOR::Rect}, {"File", VAR_DESCRIPTOR::File}};

// The longest keyword has five letters, so padding to six never cuts one and leaves a space before
// the name.
constexpr size_t typeColumnWidth = 6;
/// What the name column has beyond the longest name, for an array's count.
constexpr size_t countColumnWidth = 6;

/// Reads up to the '='. Null after a failure.
std::unique_ptr<VAR_DESCRIPTOR> readDeclaration(_GSF_TEXT_READER& reader) {
    std::string word;
    reader.ReadWord(word, nameCapacity);
    auto const keyword = std::ranges::find_if(
        typeKeywords, [&](TypeKeyword const& known) { return str::equalsI(known.word, word); });
    if (keyword == std::end(typeKeywords)) {
        reader.Refuse("E0410 Undefined variable type: ", word.c_str(),
                      ". Keyword for header section expected");
        return nullptr;
    }
    std::string name;
    if (!reader.ReadWord(name, nameCapacity)) {
        reader.Refuse("E0411 Variable name expected");
        return nullptr;
    }
    // A declaration without brackets keeps -1, which the check below has to let through; 0 and
    // counts above 1024 are refused.
    int count = scalar;
    bool isClosed = true;
    if (reader.Accept('[')) {
        count = reader.ReadInt();
        isClosed = reader.ExpectChar(']');
    }
    if (count == 0 || count < scalar || count > VAR_DESCRIPTOR::maxCount) {
        reader.Refuse("E0412 Wrong array dimension");
        return nullptr;
    }
    return isClosed ? VAR_DESCRIPTOR::Make(keyword->type, std::move(name), count) : nullptr;
}

bool readValue(_GSF_TEXT_READER& reader, VAR_DESCRIPTOR& variable) {
    if (variable.GetCount() == scalar) {
        return variable.Read(reader, scalar);
    }
    // The list must have exactly as many elements as declared: for a count of 3, `{1, 2}` fails at
    // index 2, where ',' is expected but '}' comes.
    for (int i = 0; i < variable.GetCount(); ++i) {
        if (!reader.ExpectChar(i == 0 ? '{' : ',') || !variable.Read(reader, i)) {
            return false;
        }
    }
    return reader.ExpectChar('}');
}

std::string declarationOf(VAR_DESCRIPTOR const& variable, size_t nameColumnWidth) {
    // The search by type stops at the first row, so a variable read as TextC is written as Text,
    // and one read as RGB as ARGB.
    std::string text = std::ranges::find(typeKeywords, variable.GetType(), &TypeKeyword::type)->word;
    text.resize(typeColumnWidth, ' ');
    text += variable.GetName();
    if (variable.GetCount() != scalar) {
        text.append("[").append(std::to_string(variable.GetCount())).append("]");
    }
    // The width has room for the longest name plus `[1024]`, which is six characters, so this only
    // pads. With a longest name of 5, the '=' lands at column 6 + 5 + 6 = 17, counted from 0.
    text.resize(typeColumnWidth + nameColumnWidth, ' ');
    return text + "= ";
}

bool writeValue(fs::FILE_TEXT_WRITER& writer, VAR_DESCRIPTOR const& variable) {
    if (variable.GetCount() == scalar) {
        return variable.Write(writer, scalar);
    }
    for (int i = 0; i < variable.GetCount(); ++i) {
        if (!writer.Write(i == 0 ? "{" : ", ") || !variable.Write(writer, i)) {
            return false;
        }
    }
    return writer.Write("}");
}

template <class Element, class Out>
bool deliver(Element const* element, Out* out) {
    // `out` is dereferenced only for an element that was found, and must not be null in that case.
    if (element) {
        *out = *element;
    }
    return element != nullptr;
}

} // namespace

// Comparing the type is also what makes the static_cast in Find valid. An Int and a Float of the
// same name can coexist, and a null name finds nothing.
VAR_DESCRIPTOR const* SETUP_SECTION::FindVariable(VAR_DESCRIPTOR::Type variableType, char const* name) const {
    for (auto const& variable : _variables) {
        if (name && variable->GetType() == variableType && str::equalsI(variable->GetName(), name)) {
            return variable.get();
        }
    }
    return nullptr;
}

// The default index suits scalars only: an array refuses it, just as a scalar refuses 0.
bool SETUP_SECTION::GetBool(char const* name, bool* out, int index) const {
    return deliver(Find<VAR_DESCRIPTOR_BOOL>(name, index), out);
}

bool SETUP_SECTION::GetInt(char const* name, int32_t* out, int index) const {
    return deliver(Find<VAR_DESCRIPTOR_INT>(name, index), out);
}

bool SETUP_SECTION::GetFloat(char const* name, float* out, int index) const {
    return deliver(Find<VAR_DESCRIPTOR_FLOAT>(name, index), out);
}

bool SETUP_SECTION::GetARGB(char const* name, uint32_t* out, int index) const {
    return deliver(Find<VAR_DESCRIPTOR_ARGB>(name, index), out);
}

bool SETUP_SECTION::GetText(char const* name, char const** out, int index) const {
    std::optional<std::string> const* const text = Find<VAR_DESCRIPTOR_TEXT>(name, index);
    // True with a null text means a variable declared without a value, while an empty quoted
    // string gives a pointer to an empty text.
    if (text) {
        *out = *text ? (*text)->c_str() : nullptr;
    }
    return text != nullptr;
}

bool SETUP_SECTION::_readLine(_GSF_TEXT_READER& reader) {
    std::unique_ptr<VAR_DESCRIPTOR> variable = readDeclaration(reader);
    if (!variable) {
        return false;
    }
    // With nothing left on the line, as in `Int Lives`, the elements keep the zero or empty value
    // from Make.
    if (!reader.SkipSpaces()) {
        variable->isValueless = true;
    } else if (!reader.ExpectChar('=')) {
        return false;
    } else if (!readValue(reader, *variable)) {
        return reader.Refuse("Unexpected error during loading the variable ", variable->GetName());
    }
    // Stored only once it is fully read, so a failed line leaves no half-read variable behind.
    // Duplicates are not rejected.
    _variables.push_back(std::move(variable));
    return true;
}

bool SETUP_SECTION::_writeLines(fs::FILE_TEXT_WRITER& writer) const {
    size_t longestName = 0;
    for (auto const& variable : _variables) {
        longestName = std::max(longestName, std::strlen(variable->GetName()));
    }
    for (auto const& variable : _variables) {
        // A File variable can be read but not saved. Each variable is checked as its turn comes,
        // so earlier lines have already been written.
        if (variable->GetType() == VAR_DESCRIPTOR::File) {
            writer.print(ovs::MSG_ERROR, "Can't save variable list: undefined type");
            return false;
        }
        std::string const declaration = declarationOf(*variable, longestName + countColumnWidth);
        if (!writer.Write(declaration.c_str()) || !writeValue(writer, *variable) || !writer.Write("\n")) {
            writer.print(ovs::MSG_ERROR, "Can't save variable list");
            return false;
        }
    }
    return true;
}

} // namespace gsf2
