/*
 * Converts numbers to and from text and offers a small random generator. The Parse methods share
 * one template, which leaves the caller's value alone on failure. Srand and Rand share one
 * generator without a lock.
 */
#include "platform/base/Numbers.h"

#include "platform/base/Parsing.h"

#include <array>
#include <random>

namespace Tizen::Base {
namespace {

template <typename Number, typename... Radix>
result parse(String const& text, Number& value, Radix... radix) {
    std::string const utf8 = text.ToUtf8();
    // "+5" is read as "5", but "+-5" keeps its plus, so it isn't taken for -5.
    bool const hasPlus = utf8.starts_with('+') && !utf8.starts_with("+-");
    auto const number = platform::parseNumber<Number>(std::string_view(utf8).substr(hasPlus), radix...);
    if (!number) {
        return Result::InvalidFormat;
    }
    value = *number;
    return Result::Success;
}

// Until Srand is called, each run gives the same sequence.
std::minstd_rand generator;

} // namespace

result Integer::Parse(String const& text, int& value) {
    return parse(text, value);
}

result Integer::Parse(String const& text, int radix, int& value) {
    return parse(text, value, radix);
}

String Integer::ToString(int value) {
    return std::to_string(value);
}

result Double::Parse(String const& text, double& value) {
    return parse(text, value);
}

String Double::ToString(double value) {
    std::array<char, 32> text;
    // This writes the shortest text that reads back as the same value, which fits in 32
    // characters.
    char* const end = std::to_chars(text.data(), text.data() + text.size(), value).ptr;
    return String(std::string_view(text.data(), end));
}

void Utility::Math::Srand(unsigned seed) {
    generator.seed(seed);
}

int Utility::Math::Rand() {
    // The generator yields 1 to 2147483646, which fits an int; zero never comes.
    return static_cast<int>(generator());
}

double Utility::Math::Round(double value) {
    // Halves go away from zero: 2.5 gives 3 and -2.5 gives -3.
    return std::round(value);
}

} // namespace Tizen::Base
