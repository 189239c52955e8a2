#pragma once

#include "ovs/LogTracer.h"

#include <string>

namespace ovs {

/// Writes the log to a file, which is open while the tracer is registered. A file that can't be opened is no
/// error: its lines are dropped.
class LogTracerFile : public LogTracer {
public:
    /// In place of a buffer size: writes each line at once.
    static constexpr size_t flushEachLine = 0;

    /// Lines wait in the buffer until it is full or a Fatal one arrives.
    LogTracerFile(char const* path, size_t bufferSize);
    /// Closes the file, but doesn't leave the log.
    ~LogTracerFile() override;

    void onRegister() override;
    void onUnregister() override;
    void trace(LogMsgBody& message) override;

    /// Returns the length of the text.
    virtual size_t write(char const* text);
    void flush();

protected:
    /// Both do nothing when the file is in that state already.
    void _open();
    void _close();

private:
    std::string _path;
    bool _flushesEachLine;
    size_t _capacity;
    std::string _buffer;
    int _file = -1;
};

} // namespace ovs
