/*
 * Converts attribute texts to numbers and words, and writes an element's place into log messages.
 * Both number readers go through toInteger, so they agree on what a text means.
 */
#include "anim/reader/XmlText.h"

#include <cstdlib>
#include <limits>

namespace anim::xml {
namespace {

long long toInteger(pugi::xml_attribute attribute) {
    constexpr int decimal = 10;
    // The base is fixed, so "0x10" stops at the x and gives 0, and "010" gives 10.
    return std::strtoll(attribute.value(), nullptr, decimal);
}

} // namespace

ovs::OSTREAM_BASE& operator<<(ovs::OSTREAM_BASE& stream, Offset const& offset) {
    return stream << ". Offset: " << offset.element.offset_debug();
}

uint32_t toUnsigned(pugi::xml_attribute attribute) {
    constexpr long long highest = std::numeric_limits<uint32_t>::max();
    long long const number = toInteger(attribute);
    // 5000000000 becomes 4294967295, while -1 wraps to the same number through the cast. A
    // negative number below the range also gives the highest.
    return static_cast<uint32_t>(number > highest || number < -highest ? highest : number);
}

bool isOne(pugi::xml_attribute attribute) {
    return toInteger(attribute) == 1;
}

std::vector<std::string_view> splitWords(std::string_view text) {
    constexpr std::string_view whiteSpace = " \t\n\v\f\r";
    std::vector<std::string_view> words;
    do {
        // The search gives npos when only white space is left; the minimum turns that into the
        // full length, as remove_prefix must not exceed it. "a b " thus gives "a", "b" and "".
        text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
        words.push_back(text.substr(0, text.find_first_of(whiteSpace)));
        text.remove_prefix(words.back().size());
    } while (!text.empty());
    return words;
}

void logUnreadableParameter(char const* module, char const* name, pugi::xml_node element) {
    OVS_LOG_ERROR(module) << "Failed to read parameter node with name " << name << " under parent node"
                          << Offset{element};
}

} // namespace anim::xml
