/*
 * Gathers a section's lines in one string, up to a size limit, and writes that string back whole.
 */
#include "gsf2/TextSection.h"

#include "fs/FileTextWriter.h"
#include "gsf2/GsfTextReader.h"
#include "gsf2/Limits.h"

namespace gsf2 {

bool TEXT_SECTION::_readLine(_GSF_TEXT_READER& reader) {
    _text.append(reader.GetLine()).push_back('\n');
    // Line feeds count as well: 8191 characters pass, 8192 are refused.
    return _text.size() < textSectionCapacity ||
           reader.Refuse("E0414 .Text section too long (max ", std::to_string(textSectionCapacity).c_str(),
                         " characters");
}

bool TEXT_SECTION::_writeLines(fs::FILE_TEXT_WRITER& writer) const {
    return writer.Write(GetText()) && writer.Write("\n");
}

} // namespace gsf2
