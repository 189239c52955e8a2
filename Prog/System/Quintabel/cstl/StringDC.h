#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/StringView.h"
#include "cstl/TypeId.h"

#include <algorithm>
#include <utility>

namespace cstl {

/// A terminated string of `char`s or of UTF-16 units (`unsigned short`) in the default pool. In a data image
/// it starts out on the image's text, which it never writes or frees. When memory runs out it becomes empty.
template <class C>
class StringDC {
public:
    DECLARE_TYPE_ID(StringDC, rtti::templateId("cstl::StringDC", rtti::typeId<C>));

    /// The capacity of a string whose text lies in a data image.
    static constexpr uint32_t notOwned = 0xFFFFFFFF;

    constexpr StringDC() : _data(nullptr), _capacity(0) {}
    StringDC(C const* text) : StringDC() { assign(text); }
    StringDC(C const* text, size_t length) : StringDC() { assign(text, length); }
    explicit StringDC(StringView<C> text) : StringDC() { assign(text); }
    StringDC(StringDC const& other) : StringDC(other._data) {}
    StringDC(StringDC&& other) noexcept : StringDC() { swap(other); }
    ~StringDC() { clear(); }

    template <ImageInput Input>
    explicit StringDC(Input& in) : _capacity(notOwned) {
        in.relocateString(_data);
        in.record(this);
    }

    StringDC& operator=(StringDC const& other) { return *this = other._data; }

    StringDC& operator=(StringDC&& other) noexcept {
        swap(other);
        return *this;
    }

    StringDC& operator=(C const* text) {
        assign(text);
        return *this;
    }

    /// Copies `length` units, zeros included, and terminates them. Null frees the buffer. The text may be
    /// part of this string. False when memory has run out.
    bool assign(C const* text, size_t length);
    bool assign(C const* text) { return assign(text, stringLength(text)); }
    bool assign(StringView<C> text) { return assign(text.data(), text.size()); }

    /// Makes room for `length` units and a terminator, both of which the caller writes. The old text may be
    /// lost. Null when memory has run out.
    C* allocate(size_t length);

    /// Frees the buffer.
    void clear();

    /// Null for a string that holds no text, unlike `c_str()`.
    C const* data() const { return _data; }
    C const* c_str() const { return _data ? _data : &terminator; }
    StringView<C> view() const { return {c_str(), length()}; }
    size_t length() const { return stringLength(_data); }
    bool empty() const { return *c_str() == 0; }
    uint32_t capacity() const { return _capacity; }

    bool operator==(StringDC const& other) const { return *this == other._data; }

    bool operator==(C const* text) const {
        return std::ranges::equal(view(), StringView<C>(text, stringLength(text)));
    }

    void swap(StringDC& other) noexcept {
        std::swap(_data, other._data);
        std::swap(_capacity, other._capacity);
    }

    /// Image hook.
    void _Destructor() { clear(); }

private:
    friend builder::Image;

    static constexpr C terminator = 0;

    bool _hasRoomFor(size_t length) const { return _capacity != notOwned && length < _capacity; }

    C* _data;
    uint32_t _capacity;
};

IMAGE_LAYOUT(StringDC<char>, 8);

} // namespace cstl
