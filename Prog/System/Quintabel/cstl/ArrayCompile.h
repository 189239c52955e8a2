#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

#include <array>

namespace cstl {

/// `N` plain elements stored inline: a `std::array` with a type id. In-place constructors leave it
/// unmentioned.
template <class T, uint32_t N>
struct ArrayCompile : std::array<T, N> {
    DECLARE_TYPE_ID(ArrayCompile, rtti::templateId("cstl::ArrayCompile", rtti::typeId<T>, N));
};

} // namespace cstl
