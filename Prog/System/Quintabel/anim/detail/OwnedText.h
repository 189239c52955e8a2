#pragma once

#include <string_view>

namespace anim::detail {

/// A terminated copy, for a field that is freed with `delete[]`.
inline char* copyText(std::string_view text) {
    char* const copy = new char[text.size() + 1]();
    text.copy(copy, text.size());
    return copy;
}

} // namespace anim::detail
