#pragma once

#include "anim/Accessor.h"
#include "anim/GlobalParameterHolder.h"

#include <pugixml.hpp>

#include <map>
#include <memory>

namespace anim {

/// Declares the global parameters of one description, and reads the "param" children of its elements: each
/// holds a value, or "#" and the name of a global parameter. It must not outlive the document.
class ParameterReader {
public:
    using EnumValues = std::map<std::string_view, unsigned>;

    /// A faulty declaration is logged and skipped.
    explicit ParameterReader(pugi::xml_node root);

    GlobalParameterHolder& parameters() const { return *_parameters; }
    /// Ends the reading.
    std::unique_ptr<GlobalParameterHolder> releaseParameters() { return std::move(_parameters); }

    /// A null element for a name that is not declared.
    pugi::xml_node declaration(std::string_view name) const;
    bool checkType(char const* name, char const* expectedType) const;

    /// These answer false silently when the element has no such parameter, and with an error when that
    /// cannot be read. `accessor` then stays as it is.
    bool readFloat(pugi::xml_node element, char const* name, Accessor<float>& accessor) const;
    bool readString(pugi::xml_node element, char const* name, Accessor<str::Prop>& accessor) const;

    /// Always gives a constant: the values of the words, or-ed together as far as they are known.
    bool readEnum(pugi::xml_node element, char const* name, Accessor<unsigned>& accessor,
                  EnumValues const& enumValues) const;
    static bool readEnumValue(EnumValues const& enumValues, pugi::xml_node element,
                              Accessor<unsigned>& accessor);

    /// The number in an attribute, or the present value of the float parameter that it refers to; else 0.
    float readValueFromGlobalParam(pugi::xml_node element, char const* attributeName) const;

private:
    void _declare(pugi::xml_node element);
    void _add(pugi::xml_node element, char const* name, std::string_view type);

    template <class T>
    bool _read(pugi::xml_node element, char const* name, Accessor<T>& accessor, ParameterHolder<T>& holder,
               char const* type) const;

    std::map<std::string_view, pugi::xml_node> _declarations;
    std::unique_ptr<GlobalParameterHolder> _parameters;
};

} // namespace anim
