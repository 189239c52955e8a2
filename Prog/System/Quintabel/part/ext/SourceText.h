#pragma once

#include "fs/FileTextReader.h"
#include "ovs/Output.h"
#include "part/ext/LogChannel.h"

#include <string>

namespace part::ext {

/// A text in memory and a preprocessing reader over it, whose messages go to the library's log.
class SourceText {
public:
    /// `path` names the text in those messages.
    SourceText(std::string const& path, std::string text);

    /// Null when it could not be made.
    fs::FILE_TEXT_READER* reader() const { return _reader.get(); }

private:
    std::string _text;
    ovs::LogOutput _log{logChannel};
    fs::Closing<fs::FILE_TEXT_READER> _reader;
};

} // namespace part::ext
