#pragma once

#include "ovs/LogTracer.h"

#include <ostream>
#include <string>
#include <vector>

namespace support {

struct LogLine {
    int level;
    std::string module;
    std::string text;

    bool operator==(LogLine const&) const = default;
};

std::ostream& operator<<(std::ostream& stream, LogLine const& line);

/// Records what any thread logs while it lives, with the threshold set to `level`.
///
///     support::LogCapture log;
///     open("missing");
///     EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "cannot open")) << log.text();
class LogCapture final : private ovs::LogTracer {
public:
    explicit LogCapture(int level = ovs::MSG_DEBUG);
    ~LogCapture() override;

    std::vector<LogLine> lines() const;
    /// The texts of the lines that are at least as grave as `level`.
    std::vector<std::string> texts(int level = ovs::MSG_DEBUG) const;
    /// All lines as "Level module> text\n".
    std::string text() const;

    /// How many lines hold `part`.
    size_t count(std::string_view part) const;
    bool contains(std::string_view part) const { return count(part) > 0; }
    /// Whether a line of exactly this level holds `part`.
    bool contains(int level, std::string_view part) const;

    void clear();

private:
    void trace(ovs::LogMsgBody& message) override;

    int _previousLevel;
    std::vector<LogLine> _lines;
};

} // namespace support
