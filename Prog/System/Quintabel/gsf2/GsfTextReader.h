#pragma once

#include "fs/FileTextReaderC.h"

namespace gsf2 {

class SYSTEM_ROOT;

/// The preprocessing reader of setup files, which adds the pragmas that change the system root. Those take
/// effect for the next file that is read.
class _GSF_TEXT_READER final : public fs::FILE_TEXT_READER_C {
public:
    /// Takes over the stream of `reader` and reports through it, so `reader` must outlive the result.
    static fs::Closing<_GSF_TEXT_READER> Wrap(fs::FILE_TEXT_READER& reader, SYSTEM_ROOT& root);

    bool ReadLine(bool skipEmpty) override;
    /// Whether the latest `ReadLine` gave no line because of an error, and not because the input had ended.
    bool HasFailed() const { return GetErrorCount() != _harmlessErrors; }

    /// Reports the joined pieces as an error, and answers false.
    bool Refuse(char const* first, char const* second = nullptr, char const* third = nullptr,
                char const* fourth = nullptr);

    /// Consumes `character` if it comes next.
    bool Accept(char character);

    /// These two fail for a text of `capacity` characters or more. A string has no escapes.
    bool ReadWord(std::string& word, size_t capacity);
    bool ReadQuoted(std::string& text, size_t capacity);

private:
    _GSF_TEXT_READER(fs::FILE_TEXT_READER& reader, SYSTEM_ROOT& root);

    bool ProcessPragma() override;
    bool _runPragma();
    bool _readPragmaPath(std::string& path);

    SYSTEM_ROOT& _root;
    /// The errors so far that did not stop the reading.
    int _harmlessErrors = 0;
};

} // namespace gsf2
