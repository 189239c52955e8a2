#pragma once

#include <concepts>
#include <cstddef>

namespace datacompile {
class Input;
}

namespace builder {
class Image;
}

namespace cstl {

/// Core types that may lie in a data image take their `datacompile::Input` through a template parameter, so
/// that the core does not depend on the loader. Such constructors, and all default member initialisers, must
/// leave stored fields alone: see datacompile/Input.h.
template <class T>
concept ImageInput = std::same_as<T, datacompile::Input>;

/// Whether this target has the layouts that the stored formats are defined by.
inline constexpr bool hasBindingLayout = sizeof(void*) == 4;

} // namespace cstl

/// Asserts the 32-bit size of an image type and the offsets of its fields. Only 32-bit targets check the
/// figures.
///
///     IMAGE_LAYOUT(Clip, 16, (name, 4), (keys, 8));
///
/// Write it after the class or, for private fields, in the body of the in-place constructor. A type whose
/// name holds a comma needs an alias.
// clang-format off
#define IMAGE_LAYOUT(Type, size, ...) \
    _Pragma("GCC diagnostic push") \
    _Pragma("GCC diagnostic ignored \"-Winvalid-offsetof\"") \
    __VA_OPT__(IMAGE_LAYOUT_RESCAN(IMAGE_LAYOUT_FIELDS(Type, __VA_ARGS__))) \
    _Pragma("GCC diagnostic pop") \
    static_assert(!::cstl::hasBindingLayout || sizeof(Type) == (size), "size of " #Type)

// The preprocessor has no loops: IMAGE_LAYOUT_FIELDS takes one field for each scan, and IMAGE_LAYOUT_RESCAN gives it
// enough scans for any image type.
#define IMAGE_LAYOUT_FIELDS(Type, field, ...) \
    IMAGE_LAYOUT_FIELD(Type, IMAGE_LAYOUT_SCAN field) \
    __VA_OPT__(IMAGE_LAYOUT_LATER IMAGE_LAYOUT_CALL (Type, __VA_ARGS__))
#define IMAGE_LAYOUT_FIELD(...) IMAGE_LAYOUT_OFFSET(__VA_ARGS__)
#define IMAGE_LAYOUT_OFFSET(Type, field, offset) \
    static_assert(!::cstl::hasBindingLayout || offsetof(Type, field) == (offset), "offset of " #Type "::" #field);
#define IMAGE_LAYOUT_LATER() IMAGE_LAYOUT_FIELDS
#define IMAGE_LAYOUT_CALL ()
#define IMAGE_LAYOUT_SCAN(...) __VA_ARGS__
#define IMAGE_LAYOUT_SCAN1(...) __VA_ARGS__
#define IMAGE_LAYOUT_SCAN4(...) IMAGE_LAYOUT_SCAN1(IMAGE_LAYOUT_SCAN1(IMAGE_LAYOUT_SCAN1(IMAGE_LAYOUT_SCAN1(__VA_ARGS__))))
#define IMAGE_LAYOUT_SCAN16(...) IMAGE_LAYOUT_SCAN4(IMAGE_LAYOUT_SCAN4(IMAGE_LAYOUT_SCAN4(IMAGE_LAYOUT_SCAN4(__VA_ARGS__))))
#define IMAGE_LAYOUT_RESCAN(...) IMAGE_LAYOUT_SCAN16(IMAGE_LAYOUT_SCAN16(IMAGE_LAYOUT_SCAN16(IMAGE_LAYOUT_SCAN16(__VA_ARGS__))))
// clang-format on
