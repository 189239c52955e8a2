// The preprocessing reader's lines, directives and included files. Macros are in FileTextReaderCMacros.cpp.

#include "fs/FileTextReaderC.h"

#include "fs/System.h"
#include "ovs/Path.h"
#include "str/CString.h"

#include <cctype>
#include <utility>

namespace fs {
namespace {

constexpr int directiveCapacity = 32;
/// For a name that is only looked up, and so may be longer than a macro's.
constexpr int queriedNameCapacity = 128;

bool isAnyOf(char const* word, std::initializer_list<char const*> names) {
    for (char const* const name : names) {
        if (str::equalsI(word, name)) {
            return true;
        }
    }
    return false;
}

} // namespace

// The underscore has to be a keyword character for names such as __LINE__ to be read as one word.
FILE_TEXT_READER_C::FILE_TEXT_READER_C(char const* name, FILE_STREAM* stream, ovs::OUTPUT* sink)
    : FILE_TEXT_READER(name, stream, sink) {
    SetKeywordChar('_');
    SetCommentToken("//");
    DefineMacro("__TEXTIO__", nullptr);
    DefineMacro("__FS_VERSION__", "2.0");
}

FILE_TEXT_READER_C* FILE_TEXT_READER_C::OpenMemory(char const* name, char const* text, uint64_t size,
                                                   ovs::OUTPUT* sink) {
    Closing<FILE_STREAM> stream = openTextStream(text, size);
    return stream ? new (std::nothrow) FILE_TEXT_READER_C(name, stream.release(), sink) : nullptr;
}

// The current stream and those of suspended includers are left to the members that own them.
// Unlike the base class, this does not pass on the stream's own answer.
bool FILE_TEXT_READER_C::Close() {
    delete this;
    return true;
}

// Returns the next line that still holds text after directives, skipped sections and macro
// expansion. Empty and comment lines are passed over for either value of `skipEmpty`, since
// `first` is 0 for them. False can mean the end of the text, but also a failed directive or
// expansion.
bool FILE_TEXT_READER_C::ReadLine(bool skipEmpty) {
    MultiLineScope const singleLine(*this, false);
    while (_readPhysicalLine(skipEmpty)) {
        _definePositionMacros();
        char const first = PeekChar();
        if (first == '#') {
            if (!_processDirective()) {
                return false;
            }
        } else if (first != '\0' && _sectionState() == Active) {
            // Lets a read made during the expansion go on with the next line when this one is used
            // up.
            MultiLineScope const multiLine(*this, true);
            // The indentation stays in the line, for those who take it whole.
            _cursor = GetLine();
            if (!ExpandMacros()) {
                return false;
            }
            // SkipSpaces would move on to another line here, as multi-line mode is still on. A
            // line whose macros expand to nothing is dropped.
            skipBlanks();
            if (*_cursor != '\0') {
                return true;
            }
        }
    }
    return false;
}

bool FILE_TEXT_READER_C::_readPhysicalLine(bool skipEmpty) {
    // Names the base class to get a raw line; the virtual call would lead back here. It loops
    // because the includer may itself be at its end, when its #include was the last line.
    while (!FILE_TEXT_READER::ReadLine(skipEmpty)) {
        // Each file has to close its own conditionals. The list is kept on this error, so another
        // call at the end reports it again.
        if (!_conditionals.empty()) {
            print(ovs::MSG_ERROR, "E0020: Unclosed #if, started at line ", _conditionals.back().line);
            return false;
        }
        if (_suspendedFiles.empty()) {
            return false;
        }
        // `includer` refers into the vector, so everything is taken out of it before pop_back.
        // Reading resumes with the line after the #include.
        SuspendedFile& includer = _suspendedFiles.back();
        _stream = std::move(includer.stream);
        _conditionals = std::move(includer.conditionals);
        SetSource(includer.name.c_str(), includer.line);
        _suspendedFiles.pop_back();
    }
    return true;
}

void FILE_TEXT_READER_C::_definePositionMacros() {
    // The last size counts two quotes, a slash and a terminator, and `folder` brings up to
    // ovsMaxPath - 1 characters.
    char text[ovsMaxPath + sizeof("\"/\"")];
    DefineMacro("__FILE__", GetName());
    str::snprintf(text, sizeof(text), "%i", GetLineNumber());
    DefineMacro("__LINE__", text);

    // When the name can't be expanded, the folder is taken from the name as it stands. The quotes
    // put around __PATH__ make it a string that can be joined with a file name behind it.
    char fullName[expandedPathSize];
    char folder[ovsMaxPath] = {};
    bool const isExpanded = System::ExpandPath(GetName(), fullName, sizeof(fullName)) == FS_ERROR_NONE;
    ovsPathGetDir(folder, isExpanded ? fullName : GetName());
    ovsPathSetSeparators(folder, '/');
    str::snprintf(text, sizeof(text), "\"%s/\"", folder);
    DefineMacro("__PATH__", text);
}

bool FILE_TEXT_READER_C::_processDirective() {
    char name[directiveCapacity];
    ReadChar();
    if (!ReadKeyword(name, sizeof(name))) {
        return fail("E0021: Preprocess directive expected");
    }
    // Conditional directives are handled before the section test below, because nesting must be
    // followed inside skipped text too; otherwise an inner #endif would close the outer #if.
    _directiveSeen = true;

    if (isAnyOf(name, {"else", "elif", "endif"})) {
        return ProcessElse(name);
    }
    if (isAnyOf(name, {"if"})) {
        return ProcessIf(_sectionState());
    }
    if (isAnyOf(name, {"ifdef", "ifndef"})) {
        return ProcessIfdef(_sectionState(), name);
    }
    // A number after the #, as in # 12 "name", is accepted and ignored. In a section that is not
    // active, unknown directives pass silently as well.
    bool const isLineMarker = std::isdigit(name[0]);
    if (_sectionState() != Active || isLineMarker) {
        return true;
    }
    if (isAnyOf(name, {"include"})) {
        return ProcessInclude();
    }
    if (isAnyOf(name, {"pragma"})) {
        return ProcessPragma();
    }
    if (isAnyOf(name, {"warning", "error", "message"})) {
        return ProcessMessage(name);
    }
    if (isAnyOf(name, {"define", "undef"})) {
        return ProcessDefine(name);
    }
    return fail("E0022: Undefined preprocessor directive ", name);
}

// `skipping` is the state of the enclosing section, so this relies on Active being 0. In skipped
// text the expression is not evaluated, but an entry is still pushed for the matching #endif to
// remove.
bool FILE_TEXT_READER_C::ProcessIf(int skipping) {
    if (!_hasRoomForConditional()) {
        return false;
    }
    int value = 0;
    if (!skipping && !ReadExpression(&value)) {
        return fail("E0027: Wrong #if format - expression expected");
    }
    // A false condition waits for its #else, whereas a conditional inside skipped text is Skipped,
    // so that its #else can't switch it on.
    _conditionals.push_back({GetLineNumber(), skipping ? Skipped : value != 0 ? Active : AwaitingElse});
    return true;
}

bool FILE_TEXT_READER_C::ProcessIfdef(int skipping, char const* directive) {
    char name[queriedNameCapacity];
    if (!ReadKeyword(name, sizeof(name)) || !_hasRoomForConditional()) {
        return false;
    }
    // The comparison flips the answer for #ifndef: a defined name gives true != false, so true,
    // for #ifdef, and true != true, so false, for #ifndef.
    bool const holds = _macros.IsDefined(name) != str::equalsI(directive, "ifndef");
    _conditionals.push_back({GetLineNumber(), skipping ? Skipped : holds ? Active : AwaitingElse});
    return true;
}

bool FILE_TEXT_READER_C::_hasRoomForConditional() {
    // The limit holds for each file separately, since IncludeFile sets the includer's list aside.
    return _conditionals.size() < maxConditionals || fail("E0026: Too many nested #if directives");
}

bool FILE_TEXT_READER_C::ProcessElse(char const* directive) {
    if (_conditionals.empty()) {
        return fail("E0025: Unexpected #", directive);
    }
    if (str::equalsI(directive, "else")) {
        // Only a section that waits for its #else becomes active: after #if 0 the text behind
        // #else is read, after #if 1 it is skipped.
        _conditionals.back().state = _sectionState() == AwaitingElse ? Active : Skipped;
    } else if (str::equalsI(directive, "endif")) {
        _conditionals.pop_back();
    }
    return true;
}

bool FILE_TEXT_READER_C::ProcessMessage(char const* directive) {
    if (str::equalsI(directive, "error")) {
        // The false answer travels up through ReadLine, so #error ends the reading, while the
        // other messages let it go on.
        return fail("E0001: #error directive: ", _cursor);
    }
    skipBlanks();
    if (str::equalsI(directive, "warning")) {
        print(ovs::MSG_WARNING, "W0001: #warning directive: ", _cursor);
    } else {
        print(ovs::MSG_INFO, _cursor);
    }
    return true;
}

bool FILE_TEXT_READER_C::ProcessDefine(char const* directive) {
    char name[queriedNameCapacity];
    if (str::equalsI(directive, "define")) {
        // This limit is passed as the size of `name`, so MacroList::nameCapacity must not exceed
        // queriedNameCapacity.
        if (!ReadKeyword(name, MacroList::nameCapacity)) {
            return false;
        }
        if (_macros.IsDefined(name)) {
            print(ovs::MSG_WARNING, "Redefinition of define ", name);
        }
        return ReadDefineBody(name);
    }
    if (!str::equalsI(directive, "undef") || !ReadKeyword(name, sizeof(name))) {
        return false;
    }
    if (!_macros.Undefine(name)) {
        print(ovs::MSG_WARNING, "Define ", name, " was not defined");
    }
    return true;
}

bool FILE_TEXT_READER_C::ProcessPragma() {
    // A derived reader has already looked at the pragma's name when it hands the line on.
    _cursor = GetLine();
    char name[directiveCapacity];
    if (!ExpectChar('#') || !ExpectKeyword("pragma", 0) || !ReadKeyword(name, sizeof(name))) {
        return false;
    }
    std::string_view const kind = name;
    if (kind != "message" && kind != "warning" && kind != "includedir") {
        print(ovs::MSG_WARNING, "W0002: Undefined #pragma directive");
        return true;
    }

    char argument[ovsMaxPath];
    char folder[ovsMaxPath];
    if (!ExpectChar('(') || !ReadString(argument, sizeof(argument), "\"\"", 0)) {
        return false;
    }
    if (kind != "includedir") {
        print(kind == "message" ? ovs::MSG_INFO : ovs::MSG_WARNING, argument);
    } else if (!ovsPathIsRelative(argument)) {
        AddIncludeDir(argument);
    } else if (_pathFromCurrentFile(folder, argument)) {
        AddIncludeDir(folder);
    }
    ExpectChar(')');
    return true;
}

bool FILE_TEXT_READER_C::ProcessInclude() {
    char name[ovsMaxPath];
    // Expanding first lets a macro supply the name. Joining lets it come in parts: "sub/" "a.h"
    // names sub/a.h.
    if (!ExpandMacros() || !ReadString(name, sizeof(name), "\"\"<>", 1)) {
        return fail("E0023: #include file name expected");
    }
    return IncludeFile(name);
}

bool FILE_TEXT_READER_C::IncludeFile(char const* name) {
    // The current file counts as well, hence the + 1. With a `maxFiles` of 8, for example, seven
    // files could be suspended.
    if (_suspendedFiles.size() + 1 == maxFiles) {
        return fail("E0024: Too many nested include files");
    }
    // Counts includes in total, not depth, and is not lowered when a file ends. This also stops
    // files that include many others without nesting deeply.
    if (++_includeCount > maxIncludes) {
        return fail("E0024: Too many include files");
    }
    char path[ovsMaxPath];
    // The folder of the current file goes before the include folders. Nothing is suspended until a
    // stream is open, so a file that isn't found leaves the reader in its current one.
    Closing<FILE_STREAM> stream(_pathFromCurrentFile(path, name) ? System::OpenFileReadMem(path) : nullptr);
    if (!stream && _includeDirs.FindFile(path, name, 1)) {
        stream.reset(System::OpenFileReadMem(path));
    }
    if (!stream) {
        print(ovs::MSG_ERROR, "E0024: Can't find #include file \"", name, "\"");
        return false;
    }

    _suspendedFiles.push_back(
        {std::move(_stream), GetName(), GetLineNumber(), std::exchange(_conditionals, {})});
    _stream = std::move(stream);
    SetSource(path, 0);
    OnInclude(path);
    return true;
}

void FILE_TEXT_READER_C::OnInclude(char const* path) {
    if (_includeListener) {
        _includeListener->OnInclude(path);
    }
}

bool FILE_TEXT_READER_C::_pathFromCurrentFile(char* out, char const* name) const {
    // `out` first receives the folder and then the joined path, so after a false answer its
    // content is not to be used.
    return ovsPathGetDir(out, GetName()) && ovsPathApplyRelative(out, name);
}

} // namespace fs
