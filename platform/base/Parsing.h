#pragma once

#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>
#include <type_traits>

namespace platform {

// Pieces for reading the platform's plain text files.

inline constexpr std::string_view blanks = " \t\r\n";

constexpr std::string_view trimmed(std::string_view text) {
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    return text.empty() ? text : text.substr(text.find_first_not_of(blanks));
}

/// Removes and returns what precedes the first of `separators`; the separator goes too.
constexpr std::string_view takeUntil(std::string_view& text, std::string_view separators) {
    std::string_view const piece = text.substr(0, text.find_first_of(separators));
    text.remove_prefix(piece.size() + (piece.size() < text.size() ? 1 : 0));
    return piece;
}

/// Removes and returns the first word; empty when only blanks are left.
constexpr std::string_view takeWord(std::string_view& text) {
    while (!text.empty() && blanks.find(text.front()) != std::string_view::npos) {
        text.remove_prefix(1);
    }
    return takeUntil(text, blanks);
}

/// The finite number that makes up the whole of `text`. An integer may be given a base.
template <typename Number, typename... Base>
std::optional<Number> parseNumber(std::string_view text, Base... base) {
    Number value{};
    char const* const end = text.data() + text.size();
    auto const [stop, error] = std::from_chars(text.data(), end, value, base...);
    if (error != std::errc() || stop != end || !std::isfinite(value)) {
        return std::nullopt;
    }
    return value;
}

} // namespace platform
