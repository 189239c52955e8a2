/*
 * Turns "param" elements into constants or into handles on a shared table of global parameters.
 * The constructor walks the root's "param" children once, and _declare and _add fill the name map
 * and the typed holders, so both are ready before the first read. A later read finds the child by
 * name; a leading "#" in its value sends it to the global of that name, whose declared type must
 * match. The name map holds views into the document's text and the float and string reads use the
 * holders, so reading needs the document alive and must come before releaseParameters.
 */
#include "anim/reader/ParameterReader.h"

#include "anim/reader/XmlText.h"

namespace anim {
namespace {

using xml::Offset;

constexpr char const* logChannel = "anim::ParameterReader";

// Gives a null element when there is no match. Attributes of a null element are null too, so
// callers may chain calls before they test the result.
pugi::xml_node findParameter(pugi::xml_node element, char const* name) {
    return element.find_child_by_attribute("param", "name", name);
}

/// The name after the "#", or null for a plain value.
char const* referenceIn(pugi::xml_attribute attribute) {
    // A missing attribute has the text "", so index 0 reads its terminator and the attribute
    // counts as a plain value. For "#speed" the result points at "speed" inside the document's own
    // text; nothing is copied.
    return attribute.value()[0] == '#' ? attribute.value() + 1 : nullptr;
}

bool hasValue(pugi::xml_node parameter) {
    if (!parameter.attribute("value")) {
        OVS_LOG_ERROR(logChannel) << "no value attribute in parameter node" << Offset{parameter};
        return false;
    }
    return true;
}

bool hasType(pugi::xml_node declaration, char const* name) {
    if (!declaration.attribute("type")) {
        OVS_LOG_ERROR(logChannel) << "Global parameter " << name << " is missing type attribute"
                                  << Offset{declaration};
        return false;
    }
    return true;
}

template <class T>
T valueOf(pugi::xml_attribute attribute) {
    // The branch is chosen at compile time: text that is no number reads as 0 for a float, while
    // the other types are made from the raw text.
    if constexpr (std::is_same_v<T, float>) {
        return attribute.as_float();
    } else {
        return attribute.value();
    }
}

} // namespace

ParameterReader::ParameterReader(pugi::xml_node root)
    : _parameters(std::make_unique<GlobalParameterHolder>()) {
    for (pugi::xml_node const element : root.children("param")) {
        _declare(element);
    }
}

pugi::xml_node ParameterReader::declaration(std::string_view name) const {
    auto const found = _declarations.find(name);
    return found != _declarations.end() ? found->second : pugi::xml_node();
}

bool ParameterReader::checkType(char const* name, char const* expectedType) const {
    pugi::xml_node const element = declaration(name);
    if (!element) {
        OVS_LOG_ERROR(logChannel) << "failed to find global parameter named " << name;
        return false;
    }
    if (!hasType(element, name)) {
        return false;
    }
    // The comparison is exact and by the declared word, not by the holder. An "int" parameter is
    // therefore refused where "enum" is expected, although _add keeps both in the same holder.
    std::string_view const type = element.attribute("type").value();
    if (type != expectedType) {
        OVS_LOG_ERROR(logChannel) << "Global parameter " << name << " is wrong type. Should be "
                                  << expectedType << ", but its type is " << type;
    }
    return type == expectedType;
}

bool ParameterReader::readFloat(pugi::xml_node element, char const* name, Accessor<float>& accessor) const {
    // The type word must be one that _add accepts, and the holder must be the one that _add fills
    // for it; _read relies on that pairing.
    return _read(element, name, accessor, _parameters->floats, "float");
}

bool ParameterReader::readString(pugi::xml_node element, char const* name,
                                 Accessor<str::Prop>& accessor) const {
    return _read(element, name, accessor, _parameters->strings, "string");
}

bool ParameterReader::readEnum(pugi::xml_node element, char const* name, Accessor<unsigned>& accessor,
                               EnumValues const& enumValues) const {
    pugi::xml_node const parameter = findParameter(element, name);
    // Without such a parameter this is null, so the type check is skipped and the return below
    // gives false without a message.
    char const* const reference = referenceIn(parameter.attribute("value"));
    if (reference && !checkType(reference, "enum")) {
        OVS_LOG_ERROR(logChannel) << "error in global parameter reference";
        return false;
    }
    // A reference is read from the declaration's own text and not from the uints holder, because
    // the words need this enum's own table. Only one step is followed: a "#" in the declaration's
    // value would be looked up as a word.
    return parameter && readEnumValue(enumValues, reference ? declaration(reference) : parameter, accessor);
}

bool ParameterReader::readEnumValue(EnumValues const& enumValues, pugi::xml_node element,
                                    Accessor<unsigned>& accessor) {
    if (!hasValue(element)) {
        return false;
    }
    // Clears the old value, since the words are or-ed in one by one. With A as 1 and B as 4, "A B"
    // gives 5. An unknown word stops the loop, so "A X" answers false and leaves 1 behind. An
    // empty value yields one empty word, which fails unless the table has it.
    accessor = 0;
    for (std::string_view const word : xml::splitWords(element.attribute("value").value())) {
        auto const found = enumValues.find(word);
        if (found == enumValues.end()) {
            OVS_LOG_ERROR(logChannel) << "unsupported enum value " << word << " in enum";
            return false;
        }
        accessor.value |= found->second;
    }
    return true;
}

float ParameterReader::readValueFromGlobalParam(pugi::xml_node element, char const* attributeName) const {
    pugi::xml_attribute const attribute = element.attribute(attributeName);
    char const* const reference = referenceIn(attribute);
    if (!reference) {
        return attribute.as_float();
    }
    // Only the float holder is searched, so a global of another type is reported as not found. An
    // index that is not below the count means that the name is unknown. The result is a plain
    // number, which does not follow later changes of the global.
    uint32_t const index = _parameters->floats.indexOf(reference);
    if (index >= _parameters->floats.count) {
        OVS_LOG_ERROR("readValueFromGlobalParam")
            << "failed to find global param with name " << attribute.value() << Offset{element};
        return 0;
    }
    return _parameters->floats.valueAt(index);
}

void ParameterReader::_declare(pugi::xml_node element) {
    char const* const name = element.attribute("name").value();
    if (!element.attribute("name")) {
        OVS_LOG_ERROR(logChannel) << "param tag is missinf name attribute" << Offset{element};
    } else if (!_declarations.emplace(name, element).second) {
        OVS_LOG_ERROR(logChannel) << "param named " << name << " encountered more than once";
    } else if (hasType(element, name)) {
        _add(element, name, element.attribute("type").value());
    }
}

void ParameterReader::_add(pugi::xml_node element, char const* name, std::string_view type) {
    if (type != "float" && type != "string" && type != "enum" && type != "int") {
        OVS_LOG_ERROR(logChannel) << "Global parameter " << name << " has unsupported type " << type
                                  << Offset{element};
        return;
    }
    // The attribute must be present, but its text is not checked: a float without a readable
    // number is stored as 0.
    pugi::xml_attribute const value = element.attribute("value");
    if (!value) {
        OVS_LOG_ERROR(logChannel) << "Global parameter " << name << " failed to read value"
                                  << Offset{element};
        return;
    }
    // The final branch takes both "enum" and "int". There "7" is stored as 7 and "-1" wraps to
    // 4294967295.
    bool const isAdded = type == "float"    ? _parameters->floats.add(name, value.as_float())
                         : type == "string" ? _parameters->strings.add(name, value.value())
                                            : _parameters->uints.add(name, xml::toUnsigned(value));
    if (!isAdded) {
        OVS_LOG_ERROR(logChannel) << "Failed to add global parameter " << name
                                  << " . Probably cause of second definition" << Offset{element};
    }
}

template <class T>
bool ParameterReader::_read(pugi::xml_node element, char const* name, Accessor<T>& accessor,
                            ParameterHolder<T>& holder, char const* type) const {
    pugi::xml_node const parameter = findParameter(element, name);
    // The order decides what is logged: a missing parameter is silent, while one without a value
    // is reported by hasValue.
    if (!parameter || !hasValue(parameter)) {
        return false;
    }
    char const* const reference = referenceIn(parameter.attribute("value"));
    if (!reference) {
        accessor = valueOf<T>(parameter.attribute("value"));
        return true;
    }
    uint32_t const index = holder.indexOf(reference);
    // Both tests are needed. checkType looks at the declarations, which also keep parameters that
    // _add refused, and the index shows whether the holder really has the value.
    if (!checkType(reference, type) || index >= holder.count) {
        OVS_LOG_ERROR(logChannel) << "error in global parameter reference" << Offset{parameter};
        return false;
    }
    // Passes on the holder and the slot instead of the present value, unlike the constant above.
    accessor = {holder, index};
    return true;
}

} // namespace anim
