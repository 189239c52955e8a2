#pragma once

#include "fs/FileTextReader.h"
#include "fs/IncludeDirList.h"
#include "fs/MacroList.h"

#include <span>

namespace fs {

class IncludeListener {
public:
    virtual ~IncludeListener() = default;
    virtual void OnInclude(char const* path) = 0;
};

/// A text reader behind a C-like preprocessor: every line arrives with the directives before it carried out,
/// its macros expanded and its "//" comment dropped. Empty lines never arrive.
///
/// Unlike C: `#if` sees numbers only, never macros; `#elif` is accepted and changes nothing; and a line is
/// expanded again and again until nothing in it is a macro. Included files come from `System`.
class FILE_TEXT_READER_C : public FILE_TEXT_READER {
public:
    /// Open at one time, the first file included.
    static constexpr size_t maxFiles = 30;
    /// In all, since a few small files that include each other twice could go on for years.
    static constexpr size_t maxIncludes = 10'000;
    /// Open at one time in each file.
    static constexpr size_t maxConditionals = 100;
    static constexpr size_t maxMacroArguments = 20;
    /// In all, for the lines that have to be searched for macros again because some were expanded.
    static constexpr size_t maxRescannedBytes = 64 << 20;

    FILE_TEXT_READER_C(char const* name, FILE_STREAM* stream, ovs::OUTPUT* sink);

    static FILE_TEXT_READER_C* OpenMemory(char const* name, char const* text, uint64_t size,
                                          ovs::OUTPUT* sink);

    bool Close() override;
    /// False at the end of the input and after an error, which `GetErrorCount` tells apart.
    bool ReadLine(bool skipEmpty) override;

    /// `value` may be null.
    bool DefineMacro(char const* name, char const* value) { return _macros.Define(name, value); }
    /// `value` is in the stored form of `MacroList`.
    bool DefineMacro(char const* name, int argCount, char const* value) {
        return value && _macros.Define(name, value, argCount);
    }
    MacroList const& GetMacros() const { return _macros; }

    bool AddIncludeDir(char const* dir) { return _includeDirs.AddDir(dir) >= 0; }
    /// The listener stays the caller's, and may be null.
    void SetIncludeListener(IncludeListener* listener) { _includeListener = listener; }
    /// Goes on with the lines of another file: the one beside the current file, or else in an include folder.
    bool IncludeFile(char const* name);

    /// Whether any directive has been read so far.
    bool HasSeenDirective() const { return _directiveSeen; }

protected:
    // The directives. Each finds the cursor behind the directive's name, and stops the reading with false.
    // `skipping` is not 0 inside a section that is being skipped.
    virtual bool ProcessPragma();
    virtual bool ProcessInclude();
    virtual bool ProcessMessage(char const* directive);
    virtual bool ProcessIf(int skipping);
    virtual bool ProcessElse(char const* directive);
    virtual bool ProcessIfdef(int skipping, char const* directive);
    virtual bool ProcessDefine(char const* directive);
    virtual void OnInclude(char const* path);

    /// Replaces the current line by the expansion of its rest.
    bool ExpandMacros();

private:
    class LineBuilder;

    enum SectionState { Active, Skipped, AwaitingElse };

    struct Conditional {
        int line;
        SectionState state;
    };

    /// A file whose reading goes on when the one that it includes has ended.
    struct SuspendedFile {
        Closing<FILE_STREAM> stream;
        std::string name;
        int line;
        std::vector<Conditional> conditionals;
    };

    bool _readPhysicalLine(bool skipEmpty);
    void _definePositionMacros();
    bool _processDirective();
    SectionState _sectionState() const { return _conditionals.empty() ? Active : _conditionals.back().state; }
    bool _hasRoomForConditional();
    /// Writes the path of `name` as seen from the current file's folder.
    bool _pathFromCurrentFile(char* out, char const* name) const;

    bool ReadDefineBody(char const* name);
    bool _readParameters(std::vector<std::string>& parameters);
    bool _readBodyToken(LineBuilder& body, std::span<std::string const> parameters);

    bool _expandOnce(LineBuilder& out, bool& replaced);
    bool _expandCall(LineBuilder& out, std::string const& value, int argCount);
    bool ReadMacroArgument(std::string_view& argument);
    bool _atLineEnd() const;
    bool _atWord() const;
    /// Moves over the quoted text at the cursor; false when the line ends inside it.
    bool _skipLiteral();
    void _copyLiteral(LineBuilder& out);

    MacroList _macros;
    IncludeDirList _includeDirs;
    IncludeListener* _includeListener = nullptr;
    std::vector<SuspendedFile> _suspendedFiles;
    size_t _includeCount = 0;
    /// Those of the current file.
    std::vector<Conditional> _conditionals;
    size_t _rescannedBytes = 0;
    /// Macro calls that are reading ahead for their '('.
    int _pendingCalls = 0;
    bool _directiveSeen = false;
};

} // namespace fs
