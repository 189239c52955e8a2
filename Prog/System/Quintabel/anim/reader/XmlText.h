#pragma once

#include "ovs/Log.h"

#include <pugixml.hpp>

#include <string_view>
#include <vector>

// How the texts of a description are read, and how its elements are named in the log.
namespace anim::xml {

/// Ends a log message with the element's place in its file; -1 for one that was included.
struct Offset {
    pugi::xml_node element;
};

ovs::OSTREAM_BASE& operator<<(ovs::OSTREAM_BASE& stream, Offset const& offset);

/// In decimal, whatever the prefix; 0 for anything else. A negative number wraps, and a huge one saturates.
uint32_t toUnsigned(pugi::xml_attribute attribute);

/// Whether it is the number 1.
bool isOne(pugi::xml_attribute attribute);

/// The words between white space. A text that is empty or ends in white space has an empty last word.
std::vector<std::string_view> splitWords(std::string_view text);

void logUnreadableParameter(char const* module, char const* name, pugi::xml_node element);

} // namespace anim::xml
