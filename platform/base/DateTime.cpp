/*
 * Converts between text and a point in time with the chrono calendar types. Parse tries the two
 * forms in turn and sets the value only after every check has passed.
 */
#include "platform/base/DateTime.h"

#include <cstdio>

namespace Tizen::Base {

using namespace std::chrono;

result DateTime::Parse(String const& text, DateTime& value) {
    std::string const utf8 = text.ToUtf8();
    unsigned y = 0, m = 0, d = 0, hour = 0, minute = 0, second = 0;
    // The %n stores a length only if everything before it matched, so -1 means that the form
    // didn't fit.
    int length = -1;
    std::sscanf(utf8.c_str(), "%4u-%2u-%2u %2u:%2u:%2u%n", &y, &m, &d, &hour, &minute, &second, &length);
    if (length < 0) {
        std::sscanf(utf8.c_str(), "%2u/%2u/%4u %2u:%2u:%2u%n", &m, &d, &y, &hour, &minute, &second, &length);
    }
    // Even %u accepts a sign: an hour of "-1" becomes a huge number, which fails here.
    bool const fieldsFit = y <= 9999 && m <= 12 && d <= 31 && hour < 24 && minute < 60 && second < 60;
    year_month_day const date = year(static_cast<int>(y)) / month(m) / day(d);
    // The length check refuses trailing text, and ok() refuses dates such as 30 February.
    if (length != static_cast<int>(utf8.size()) || !fieldsFit || !date.ok()) {
        return Result::InvalidFormat;
    }
    value = DateTime(sys_days(date) + hours(hour) + minutes(minute) + seconds(second));
    return Result::Success;
}

String DateTime::ToString() const {
    constexpr int maxLength = 32;
    // Rounding down keeps the time of day positive before 1970: one second before the epoch gives
    // 1969-12-31 23:59:59.
    sys_days const midnight = floor<days>(_time);
    year_month_day const date(midnight);
    hh_mm_ss const time(_time - midnight);
    return String::Format(maxLength, "%04d-%02u-%02u %02d:%02d:%02d", int(date.year()),
                          unsigned(date.month()), unsigned(date.day()), int(time.hours().count()),
                          int(time.minutes().count()), int(time.seconds().count()));
}

} // namespace Tizen::Base
