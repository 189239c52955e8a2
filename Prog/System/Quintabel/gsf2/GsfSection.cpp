/*
 * Handles the frame that all kinds of section share: the opening line, the content and ".End".
 * `Read` and `Skip` both run through `readToEnd`, the one passing each line to the derived class
 * and the other dropping it.
 */
#include "gsf2/GsfSection.h"

#include "fs/FileTextWriter.h"
#include "gsf2/GsfTextReader.h"
#include "gsf2/Limits.h"
#include "str/CString.h"

namespace gsf2 {
namespace {

/// Calls `readLine` for each line before ".End".
template <class LineReader>
bool readToEnd(_GSF_TEXT_READER& reader, LineReader readLine) {
    while (reader.ReadLine(true)) {
        // A dot at the start of a line is reserved for ".End", so content cannot begin with one.
        if (reader.Accept('.')) {
            std::string word;
            return (reader.ReadWord(word, keywordCapacity) && str::equalsI(word, "End")) ||
                   reader.Refuse("E0404 .End keyword expected");
        }
        if (!readLine()) {
            return false;
        }
    }
    // Running out of lines is an error, since a section has to be closed.
    return reader.Refuse("E0403 Expecting .End directive, but end of file found");
}

} // namespace

char const* GSF_SECTION::keywordOf(Type type) {
    // Indexed by `Type`, so the order must be that of the enum.
    constexpr char const* keywords[] = {"Header", "Setup", "Dialog", "Text"};
    return keywords[type];
}

bool GSF_SECTION::Read(_GSF_TEXT_READER& reader) {
    // With nothing after the kind the section stays unnamed; something there that is not a word
    // fails.
    if (reader.SkipSpaces() && !reader.ReadWord(_name, nameCapacity)) {
        return false;
    }
    // Must be noted before `readToEnd` moves the reader on to later lines.
    _source = {reader.GetName(), reader.GetLineNumber()};
    return readToEnd(reader, [&] { return _readLine(reader); });
}

bool GSF_SECTION::Skip(_GSF_TEXT_READER& reader) {
    return readToEnd(reader, [] { return true; });
}

bool GSF_SECTION::Write(fs::FILE_TEXT_WRITER* writer) const {
    std::string const keyword = keywordOf(GetType());
    std::string const opening = "." + keyword + (_name.empty() ? "" : " " + _name) + "\n";
    std::string const closing = ".End // " + keyword + " section\n";
    return writer && writer->Write(opening.c_str()) && _writeLines(*writer) && writer->Write(closing.c_str());
}

} // namespace gsf2
