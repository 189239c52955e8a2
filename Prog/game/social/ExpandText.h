#pragma once

#include "game/social/SocialNetworkUser.h"

namespace luax {
class Table;
}

namespace social {

inline constexpr size_t maxExpandedLength = 1023;

/// The language text of `key`, or else the key itself, with its tags replaced. A null key gives a string
/// without a buffer.
///
///     [fb_first_name], [fb_last_name]   the user's
///     [fb_ru_verb_gender_fixup]         the feminine ending of a Russian verb, if the user is female
///     [fb_<anything else>]              nothing
///     [<name>]                          that string or wide string of `params`; without one the tag stays
cstl::StringDC<utils::Utf16> expandText(char const* key, luax::Table const& params,
                                        SocialNetworkUser const& user);

} // namespace social
