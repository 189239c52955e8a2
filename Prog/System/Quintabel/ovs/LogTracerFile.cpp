/*
 * Collects log lines in memory and writes them to a file in larger pieces. Joining the log opens
 * the file, trace sends header, text and line end through write, and leaving the log flushes and
 * closes. The buffer and the descriptor are guarded by the log's recursive message lock, so the
 * methods that take it can call each other.
 */
#include "ovs/LogTracerFile.h"

#include "thread/Clock.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

namespace ovs {
namespace {

constexpr size_t defaultBufferSize = 4096;
constexpr size_t maxHeaderSize = 512;
constexpr mode_t fileMode = 0644;

void writeAll(int file, std::string_view text) {
    while (file >= 0 && !text.empty()) {
        ssize_t const written = ::write(file, text.data(), text.size());
        if (written > 0) {
            text.remove_prefix(static_cast<size_t>(written));
        } else if (written == 0 || errno != EINTR) {
            return;
        }
    }
}

} // namespace

LogTracerFile::LogTracerFile(char const* path, size_t bufferSize)
    : _path(path),
      _flushesEachLine(bufferSize == flushEachLine),
      _capacity(bufferSize ? bufferSize : defaultBufferSize) {
    _buffer.reserve(_capacity);
}

LogTracerFile::~LogTracerFile() {
    _close();
}

void LogTracerFile::onRegister() {
    LogLock const lock;
    if (_file < 0) {
        _open();
        // The tracer is already in the list here, so this line reaches the new file too if Report
        // is enabled.
        OVS_LOG_REPORT(coreLogChannel) << "ORVEL Studio log system: started at " << timer::getMilliseconds();
    }
}

void LogTracerFile::onUnregister() {
    _close();
}

void LogTracerFile::trace(LogMsgBody& message) {
    char header[maxHeaderSize];
    std::snprintf(header, sizeof header, "#%u:%u\t%10s\t%s\t%s:%i\t", message.sequence(), message.time(),
                  Log::levelName(message.level()), message.module(), message.file(), message.line());
    write(header);
    write(message.text());
    write("\r\n");
    if (_flushesEachLine || message.level() <= MSG_FATAL) {
        flush();
    }
}

size_t LogTracerFile::write(char const* text) {
    LogLock const lock;
    std::string_view const piece = text ? text : "";
    // Flushing first keeps the order and holds the buffer below its capacity: with 90 of 100 bytes
    // used, a piece of 10 already causes a flush. A piece as large as the capacity bypasses the
    // buffer.
    if (_buffer.size() + piece.size() >= _capacity) {
        flush();
    }
    if (piece.size() >= _capacity) {
        writeAll(_file, piece);
    } else {
        _buffer += piece;
    }
    return piece.size();
}

void LogTracerFile::flush() {
    LogLock const lock;
    writeAll(_file, _buffer);
    _buffer.clear();
}

void LogTracerFile::_open() {
    LogLock const lock;
    if (_file < 0) {
        // O_TRUNC empties an existing file, also when the same tracer registers again.
        _file = ::open(_path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, fileMode);
    }
}

void LogTracerFile::_close() {
    LogLock const lock;
    flush();
    if (_file >= 0) {
        ::close(_file);
        _file = -1;
    }
}

} // namespace ovs
