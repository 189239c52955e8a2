#pragma once

#include <string>

namespace fs {
class FILE_TEXT_WRITER;
}

namespace gsf2 {

class _GSF_TEXT_READER;

/// Where something stands in a setup file.
struct SourcePosition {
    std::string file;
    int line = 0;
};

/// The lines from ".Kind name" to ".End". Its file owns it.
class GSF_SECTION {
public:
    enum Type { Header, Setup, Dialog, Text };

    GSF_SECTION(GSF_SECTION const&) = delete;
    GSF_SECTION& operator=(GSF_SECTION const&) = delete;
    virtual ~GSF_SECTION() = default;

    virtual Type GetType() const = 0;
    /// Empty for an unnamed section.
    char const* GetName() const { return _name.c_str(); }
    SourcePosition const& GetSource() const { return _source; }

    /// Reads all that follows the section's kind. The reader has reported a failure.
    bool Read(_GSF_TEXT_READER& reader);
    /// Passes over the same lines.
    static bool Skip(_GSF_TEXT_READER& reader);

    /// False for a null writer, and for content that has no written form, which is reported to the writer.
    bool Write(fs::FILE_TEXT_WRITER* writer) const;

    /// The word that opens a section of this type.
    static char const* keywordOf(Type type);

protected:
    GSF_SECTION() = default;

private:
    virtual bool _readLine(_GSF_TEXT_READER& reader) = 0;
    virtual bool _writeLines(fs::FILE_TEXT_WRITER& writer) const = 0;

    std::string _name;
    SourcePosition _source;
};

} // namespace gsf2
