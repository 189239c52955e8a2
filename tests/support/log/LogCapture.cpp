/*
 * Joins the log as a tracer, keeps a copy of each message and answers questions about them. Every
 * query works on the copy that `lines` makes, so the log is locked only while copying and not
 * while searching.
 */
#include "tests/support/log/LogCapture.h"

#include <algorithm>
#include <sstream>

namespace support {

std::ostream& operator<<(std::ostream& stream, LogLine const& line) {
    return stream << ovs::Log::levelName(line.level) << ' ' << line.module << "> " << line.text;
}

LogCapture::LogCapture(int level) : _previousLevel(ovs::Log::level()) {
    ovs::Log::addTracer(this);
    ovs::Log::setLevel(level);
}

LogCapture::~LogCapture() {
    // Puts back the threshold that was in force before the capture, so captures that overlap must
    // end in reverse order.
    ovs::Log::setLevel(_previousLevel);
    ovs::Log::removeTracer(this);
}

std::vector<LogLine> LogCapture::lines() const {
    ovs::LogLock const lock;
    return _lines;
}

std::vector<std::string> LogCapture::texts(int level) const {
    std::vector<std::string> result;
    for (LogLine const& line : lines()) {
        // Graver levels have smaller numbers.
        if (line.level <= level) {
            result.push_back(line.text);
        }
    }
    return result;
}

std::string LogCapture::text() const {
    std::ostringstream result;
    for (LogLine const& line : lines()) {
        result << line << '\n';
    }
    return result.str();
}

size_t LogCapture::count(std::string_view part) const {
    // Counts lines, not occurrences: a line that holds `part` twice counts once, and an empty
    // `part` matches every line.
    return std::ranges::count_if(lines(),
                                 [&](LogLine const& line) { return line.text.find(part) != part.npos; });
}

bool LogCapture::contains(int level, std::string_view part) const {
    return std::ranges::any_of(lines(), [&](LogLine const& line) {
        return line.level == level && line.text.find(part) != part.npos;
    });
}

void LogCapture::clear() {
    ovs::LogLock const lock;
    _lines.clear();
}

void LogCapture::trace(ovs::LogMsgBody& message) {
    _lines.push_back({message.level(), message.module(), message.text()});
}

} // namespace support
