#pragma once

#include "platform/base/String.h"

#include <chrono>

namespace Tizen::Base {

/// A moment in UTC, to the millisecond. The default is the first moment of the year 1.
class DateTime {
public:
    using TimePoint = std::chrono::sys_time<std::chrono::milliseconds>;

    DateTime() = default;
    explicit DateTime(TimePoint time) : _time(time) {}

    /// Reads "YYYY-MM-DD hh:mm:ss", or "MM/DD/YYYY hh:mm:ss".
    static result Parse(String const& text, DateTime& value);
    /// "YYYY-MM-DD hh:mm:ss".
    String ToString() const;

    void AddSeconds(long long seconds) { _time += std::chrono::seconds(seconds); }
    TimePoint GetTimePoint() const { return _time; }

    auto operator<=>(DateTime const&) const = default;

private:
    TimePoint _time = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
};

} // namespace Tizen::Base
