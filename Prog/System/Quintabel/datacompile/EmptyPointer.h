#pragma once

#include "cstl/Pointer.h"

namespace datacompile {

/// A `cstl::Pointer` whose type id names its target, which some stored files use.
template <class T>
class EmptyPointer : public cstl::Pointer<T> {
public:
    DECLARE_TYPE_ID(EmptyPointer, rtti::templateId("datacompile::EmptyPointer", rtti::typeId<T>));

    using cstl::Pointer<T>::Pointer;
};

} // namespace datacompile
