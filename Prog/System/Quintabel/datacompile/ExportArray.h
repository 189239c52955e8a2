#pragma once

#include "cstl/ArrayDynamicBase.h"

namespace datacompile {

/// An array as exporters store it: with the capacity that it had when it was written, which means nothing
/// afterwards.
template <class T>
class ExportArray : public cstl::ArrayDynamicBase<T> {
public:
    DECLARE_TYPE_ID(ExportArray, rtti::containerId("datacompile::ExportArray"));

    constexpr ExportArray() : _capacity(0) {}
    constexpr ExportArray(T* data, uint32_t count)
        : cstl::ArrayDynamicBase<T>(data, count), _capacity(count) {}

    template <cstl::ImageInput In>
    explicit ExportArray(In& in) : cstl::ArrayDynamicBase<T>(in) {
        in.record(this);
    }

private:
    friend builder::Image;

    uint32_t _capacity;
};

IMAGE_LAYOUT(ExportArray<char>, 12);

} // namespace datacompile
