#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/StringDC.h"
#include "cstl/WeakHandle.h"
#include "str/Utf.h"

namespace social {

enum Gender : int32_t { UNDEFINED_GENDER, FEMALE, MALE };

struct DateTime {
    int32_t year = 1;
    int32_t month = 1;
    int32_t day = 1;
    bool defined = false;
};

/// The player or a friend. A text that the network hasn't told holds no buffer.
struct SocialNetworkUser : cstl::HandleTarget<SocialNetworkUser> {
    Gender gender = UNDEFINED_GENDER;
    DateTime birth_date;
    bool appInstalled = false;
    cstl::StringDC<char> id;
    cstl::StringDC<char> link;
    cstl::StringDC<char> image_url;
    cstl::StringDC<utils::Utf16> first_name;
    cstl::StringDC<utils::Utf16> last_name;
    char country_code[3] = "ZZ";
};

using Friends = cstl::ArrayPooled<SocialNetworkUser>;

} // namespace social
