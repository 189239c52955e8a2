#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

namespace datacompile::detail {

/// A plain value that takes an `Input`, so that templates can treat it like an image type.
template <class T>
struct FieldValue {
    DECLARE_TYPE_ID(FieldValue, rtti::templateId("datacompile::detail::FieldValue", rtti::typeId<T>));

    constexpr FieldValue(T value = T()) : value(value) {}
    explicit FieldValue(Input&) {}

    operator T const&() const { return value; }

    T value;
};

} // namespace datacompile::detail
