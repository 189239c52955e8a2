#pragma once

#include "lang/PooledText.h"

#include <array>

namespace cstl {

/// Fills the placeholders "%1%" to "%16%" of a pattern with its arguments. "%%" and "%0%" give a percent
/// sign; any other '%' is plain text.
class StringFormatter {
public:
    static constexpr int argumentCount = 16;

    /// Takes over argument `index`, counted from 1; null unsets it. False, with a warning, for a wrong index.
    bool setValue(int index, PooledText text);
    /// What a placeholder stands for. Null, with a warning, for a wrong index or an unset argument.
    utils::Utf16 const* getValue(int index) const;

    /// A new text in the default pool; null when a placeholder has no value.
    PooledText format(utils::Utf16 const* pattern) const;

private:
    /// Calls `visit` with each piece of the result in turn; false at a placeholder without a value.
    template <class Visitor>
    bool _forEachPiece(utils::Utf16 const* pattern, Visitor visit) const;

    std::array<PooledText, argumentCount> _arguments;
};

} // namespace cstl
