/*
 * Moves the text into the object before opening the reader on that member's characters.
 */
#include "part/ext/SourceText.h"

#include "fs/FileTextReaderC.h"

namespace part::ext {

SourceText::SourceText(std::string const& path, std::string text)
    : _text(std::move(text)),
      _reader(fs::FILE_TEXT_READER_C::OpenMemory(path.c_str(), _text.c_str(), _text.size(), &_log)) {}

} // namespace part::ext
