#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/StringView.h"
#include "cstl/TypeId.h"

#include <algorithm>

namespace cstl {

/// A string in `N` inline units, terminator included. Longer text is cut, and unused units are zero.
template <uint32_t N, class C = char>
class StringF {
public:
    DECLARE_TYPE_ID(StringF, rtti::templateId("cstl::StringF", N, rtti::typeId<C>));

    constexpr StringF() : _text{} {}
    constexpr StringF(C const* text) : _text{} { append(text); }
    constexpr explicit StringF(StringView<C> text) : _text{} { append(text); }

    template <ImageInput Input>
    explicit StringF(Input& in) {
        in.require(std::ranges::find(_text, C(0)) != std::end(_text), "unterminated string");
    }

    /// Each answers false when the text had to be cut. Null is the empty text.
    constexpr bool assign(C const* text) { return assign(StringView<C>(text, stringLength(text))); }
    constexpr bool append(C const* text) { return append(StringView<C>(text, stringLength(text))); }
    constexpr bool assign(StringView<C> text) { return _write(0, text); }
    constexpr bool append(StringView<C> text) { return _write(length(), text); }
    constexpr void clear() { std::ranges::fill(_text, C(0)); }

    static constexpr uint32_t maxLength() { return N - 1; }
    constexpr size_t length() const { return stringLength(_text); }
    constexpr bool empty() const { return _text[0] == 0; }
    constexpr C const* c_str() const { return _text; }
    constexpr StringView<C> view() const { return {_text, length()}; }

    /// The `N` units, for functions that write a terminated text themselves.
    constexpr C* data() { return _text; }

    constexpr bool operator==(StringF const& other) const { return std::ranges::equal(view(), other.view()); }

private:
    constexpr bool _write(size_t position, StringView<C> text) {
        size_t const count = std::min<size_t>(text.size(), maxLength() - position);
        // Forwards, because the text may be a tail of this string.
        for (size_t i = 0; i < count; ++i) {
            _text[position + i] = text[i];
        }
        std::fill(_text + position + count, _text + N, C(0));
        return count == text.size();
    }

    C _text[N];
};

} // namespace cstl
