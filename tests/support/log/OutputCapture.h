#pragma once

#include "crt/Output.h"

#include <string>

namespace support {

/// Records the debug output (`crt::detail::output` and the debugger tracer) while it lives, instead of
/// printing it. It uses no pool, so it can listen to a pool's own reports. One at a time.
class OutputCapture {
public:
    OutputCapture();
    ~OutputCapture();
    OutputCapture(OutputCapture const&) = delete;
    OutputCapture& operator=(OutputCapture const&) = delete;

    std::string text() const;

private:
    crt::detail::DebugOutputSink _previous;
};

} // namespace support
