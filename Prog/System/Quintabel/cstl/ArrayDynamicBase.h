#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

namespace cstl {

/// A count and a pointer to elements that it does not own: the form in which data images store arrays.
/// Elements that are image types are objects of the image in their own right.
template <class T>
class ArrayDynamicBase {
public:
    using value_type = T;

    DECLARE_TYPE_ID(ArrayDynamicBase, rtti::containerId("datacompile::ArrayDynamicBase"));

    constexpr ArrayDynamicBase() : _count(0), _data(nullptr) {}
    constexpr ArrayDynamicBase(T* data, uint32_t count) : _count(count), _data(data) {}

    template <ImageInput Input>
    explicit ArrayDynamicBase(Input& in) {
        in.relocateArray(_data, _count);
        in.record(this);
    }

    /// Image hook: see `datacompile::Input::checkLater`.
    bool isValidIn(auto const& directory) const { return empty() || directory.holds(_data, _count); }

    uint32_t size() const { return _count; }
    bool empty() const { return _count == 0; }

    T* data() { return _data; }
    T const* data() const { return _data; }
    T* begin() { return _data; }
    T const* begin() const { return _data; }
    T* end() { return _data + _count; }
    T const* end() const { return _data + _count; }
    T& operator[](size_t index) { return _data[index]; }
    T const& operator[](size_t index) const { return _data[index]; }
    T& front() { return _data[0]; }
    T const& front() const { return _data[0]; }
    T& back() { return _data[_count - 1]; }
    T const& back() const { return _data[_count - 1]; }

protected:
    friend builder::Image;

    uint32_t _count;
    T* _data;
};

IMAGE_LAYOUT(ArrayDynamicBase<char>, 8);

} // namespace cstl
