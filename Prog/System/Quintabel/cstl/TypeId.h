#pragma once

#include "cstl/Crc32.h"

#include <type_traits>

/// Compile-time type ids. Data images store them, so they are part of the file formats.
///
/// `rtti::typeId<T>` of a plain class or fundamental type is the CRC-32 of its qualified name and needs no
/// declaration. A class template, or a class that is stored under another name, declares its id in its body:
///
///     DECLARE_TYPE_ID(Face, typeIdOfName("vgrid::Face"));
///     DECLARE_TYPE_ID(Finder, rtti::templateId("gfx::tools::Finder", rtti::typeId<Key>, isSorted));
///
/// A declaration is never inherited. Run-time type checks compare ids exactly, without walking base classes.
namespace rtti {

using TypeId = uint32_t;

/// The id of a template instance. A type argument counts by its id and a number by its value.
constexpr TypeId templateId(std::string_view name, uint32_t first, uint32_t second = 0) {
    return typeIdOfName(name) + 3 * first + 17 * second;
}

/// Selects the `declaredTypeId` overload of exactly one type.
template <class T>
struct Tag {};

constexpr TypeId declaredTypeId(Tag<unsigned short>) {
    // Compilers disagree on how to spell this type.
    return typeIdOfName("unsigned short");
}

/// The qualified name of `T` as the compiler spells it.
template <class T>
consteval auto typeName() {
    constexpr std::string_view signature = __PRETTY_FUNCTION__;
    constexpr std::string_view marker = "T = ";
    constexpr size_t start = signature.find(marker) + marker.size();
    return signature.substr(start, signature.rfind(']') - start);
}

namespace detail {

template <class T>
consteval TypeId computeTypeId() {
    if constexpr (requires { declaredTypeId(Tag<T>()); }) {
        return declaredTypeId(Tag<T>());
    } else {
        static_assert(typeName<T>().find('<') == std::string_view::npos,
                      "templates must use DECLARE_TYPE_ID");
        return typeIdOfName(typeName<T>());
    }
}

} // namespace detail

template <class T>
inline constexpr TypeId typeId = detail::computeTypeId<std::remove_cv_t<T>>();

/// The id that all instances of a container share when its layout does not depend on the element type.
constexpr TypeId containerId(std::string_view name) {
    return templateId(name, typeId<char>);
}

} // namespace rtti

/// Declares the type id of the enclosing class `Self`.
#define DECLARE_TYPE_ID(Self, ...)                                                                           \
    friend constexpr ::rtti::TypeId declaredTypeId(::rtti::Tag<Self>) {                                      \
        return __VA_ARGS__;                                                                                  \
    }                                                                                                        \
    static_assert(true)
