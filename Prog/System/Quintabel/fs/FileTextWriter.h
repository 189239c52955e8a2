#pragma once

#include "fs/FileStream.h"
#include "ovs/Output.h"

#include <string_view>

namespace fs {

/// Writes text with CR LF line ends. It is also an output, which hands messages on to its sink unchanged.
class FILE_TEXT_WRITER final : public ovs::OUTPUT {
public:
    /// Owns `stream`. The sink must outlive the writer.
    FILE_TEXT_WRITER(FILE_STREAM* stream, ovs::OUTPUT* sink) : _stream(stream), _sink(sink) {}

    /// Null when `System` cannot open the file for writing.
    static FILE_TEXT_WRITER* OpenFile(char const* path, int share, ovs::OUTPUT* sink, unsigned disposition);
    /// A writer into a `FILE_STREAM_MEM`. Null for a block size of 0, and while `System` does not exist.
    static FILE_TEXT_WRITER* OpenMemory(char const* name, unsigned blockSize, ovs::OUTPUT* sink);

    void output(int level, char const* text) override;
    /// Closes the stream and destroys the writer.
    bool Close();

    /// Both answer false for a null text, and when the stream did not take all of it.
    bool Write(char const* text);
    /// Writes `text` with C escapes; a `mode` of 1 puts double quotes around it.
    bool WriteQuotedString(char const* text, int mode);

    FILE_STREAM* GetStream() const { return _stream.get(); }

private:
    bool _put(std::string_view bytes);

    Closing<FILE_STREAM> _stream;
    ovs::OUTPUT* _sink;
};

} // namespace fs
