#pragma once

#include "cstl/ArrayDynamicBase.h"
#include "mem/New.h"

#include <memory>
#include <span>

namespace cstl {

/// An array whose length is set at run time. A free-standing one owns its elements, which lie in the default
/// pool. One in a data image designates elements of that image, and so must never be resized or assigned to.
/// To refer to another array's elements, use a span or an `ArrayDynamicBase`.
template <class T>
class ArrayRuntime : public ArrayDynamicBase<T> {
public:
    DECLARE_TYPE_ID(ArrayRuntime, rtti::containerId("datacompile::ArrayRuntime"));

    constexpr ArrayRuntime() = default;
    explicit ArrayRuntime(uint32_t count) { reset(count); }
    ArrayRuntime(ArrayRuntime const& other) : ArrayRuntime() { assign(other); }
    ArrayRuntime(ArrayRuntime&& other) noexcept { swap(other); }
    ~ArrayRuntime() { clear(); }

    template <ImageInput Input>
    explicit ArrayRuntime(Input& in) : ArrayDynamicBase<T>(in) {
        in.record(this);
    }

    ArrayRuntime& operator=(ArrayRuntime other) noexcept {
        swap(other);
        return *this;
    }

    /// Replaces the contents by `count` value-initialised elements. Running out of memory changes nothing.
    bool reset(uint32_t count) {
        return _adopt(count != 0 ? mem::createArray<T>(mem::defaultPool(), count) : nullptr, count);
    }

    /// Replaces the contents by copies. Running out of memory changes nothing.
    bool assign(std::span<T const> values) {
        T* const data = !values.empty() ? mem::allocateArray<T>(mem::defaultPool(), values.size()) : nullptr;
        if (data) {
            std::uninitialized_copy(values.begin(), values.end(), data);
        }
        return _adopt(data, static_cast<uint32_t>(values.size()));
    }

    void clear() { _adopt(nullptr, 0); }

    void swap(ArrayRuntime& other) noexcept {
        std::swap(this->_count, other._count);
        std::swap(this->_data, other._data);
    }

private:
    bool _adopt(T* data, uint32_t count) {
        if (count != 0 && !data) {
            return false;
        }
        if (this->_data) {
            mem::destroyArray(mem::defaultPool(), this->_data, this->_count);
        }
        this->_data = data;
        this->_count = count;
        return true;
    }
};

} // namespace cstl
