/*
 * Turns one line of a header section into a `Directive`. `Directive::read` looks up the first word
 * in the keyword table, notes the position and lets a `DirectiveReader` fill in the fields that
 * belong to the kind. The steps share the reader's cursor: each takes its piece of the line and
 * leaves the rest to the next, so their order is the grammar. The data folder kinds also change
 * the `SYSTEM_ROOT` while they are read.
 */
#include "gsf2/Directive.h"
#include "gsf2/GsfTextReader.h"
#include "gsf2/Limits.h"
#include "gsf2/SystemRoot.h"
#include "ovs/Path.h"
#include "str/CString.h"

#include <atomic>
#include <charconv>
#include <cstring>

namespace gsf2 {
namespace {

constexpr size_t maxCommentLength = 256;
constexpr size_t outputWordCapacity = 10;

/// Far above the ids that anyone writes by hand.
constinit std::atomic<int> nextUniqueId = 1 << 30;

/// Fills a directive from what follows its keyword.
class DirectiveReader {
public:
    DirectiveReader(_GSF_TEXT_READER& reader, SYSTEM_ROOT& root, Directive& directive)
        : _reader(reader), _root(root), _directive(directive) {}

    bool read() {
        switch (_directive.kind) {
        case Directive::Comment:
            return _readComment();
        case Directive::Depend:
            return _reader.ReadQuoted(_directive.source.file, nameCapacity);
        case Directive::Include:
            return _readInclude();
        case Directive::ForceOutput:
            return _readOutput();
        case Directive::DataFolderRoot:
            return _readDataFolderRoot();
        case Directive::DataFolder:
            return _readDataFolder();
        default:
            // The four reference kinds share this form: source, comma, target, then perhaps a
            // comma with an output, then options. In "a.gsf:Low", This, $self noshare the second
            // comma is what calls `_readOutput`; without it `outputKind` stays `OutputNone`.
            return _readSectionReference(_directive.source, nameCapacity) && _reader.ExpectChar(',') &&
                   _readTarget() && (!_reader.Accept(',') || _readOutput()) && _readOptions();
        }
    }

private:
    bool _readComment() {
        _reader.SkipSpaces();
        _directive.text = _reader.GetCursor();
        // The text was copied without moving the cursor. Moving it to the end of the line lets the
        // check for '\0' in `Directive::read` succeed.
        _reader.SetCursor(_reader.GetCursor() + _directive.text.size());
        // 256 characters still pass, 257 are refused.
        return _directive.text.size() <= maxCommentLength || _reader.Refuse("Comment string is too long");
    }

    bool _readInclude() {
        // A quote can only begin a file name, so one character decides between the two forms.
        if (_reader.PeekChar() == '"') {
            return _readFileTarget();
        }
        _directive.target.file = "this";
        return _reader.ExpectKeyword("this", 0) && _readThisTarget();
    }

    bool _readSectionReference(SectionReference& reference, size_t fileCapacity) {
        std::string text;
        if (!_reader.ReadQuoted(text, stringCapacity)) {
            return false;
        }
        // The last colon splits the text: "a:b:Low" gives the file "a:b" and the section "Low".
        // Without a colon `substr(0, npos)` keeps the whole text as the file and the section is
        // empty.
        size_t const colon = text.rfind(':');
        reference = {text.substr(0, colon), colon == text.npos ? "" : text.substr(colon + 1)};
        // The capacities leave room for a terminator, so the longest part accepted is one
        // character shorter than its capacity.
        return (reference.file.size() < fileCapacity && reference.section.size() < nameCapacity) ||
               _reader.Refuse("Identifier is too long");
    }

    bool _readFileTarget() {
        _directive.targetKind = Directive::TargetFile;
        return _readSectionReference(_directive.target, ovsMaxPath);
    }

    // The section is optional. Without a colon it stays empty, which stands for the unnamed
    // sections.
    bool _readThisTarget() {
        _directive.targetKind = Directive::TargetThis;
        return !_reader.Accept(':') || _reader.ReadWord(_directive.target.section, nameCapacity);
    }

    bool _readTarget() {
        if (_reader.PeekChar() == '"') {
            return _readFileTarget();
        }
        std::string word;
        if (!_reader.ReadWord(word, keywordCapacity)) {
            return _reader.Refuse("E406 Keyword expected");
        }
        if (str::equalsI(word, "this")) {
            return _readThisTarget();
        }
        // "null" needs nothing stored, since `targetKind` starts as `TargetNull`.
        return str::equalsI(word, "null") || _reader.Refuse("E407 'Null' or 'This' keywords expected");
    }

    // Success is judged at the end by whether `outputKind` was set. It must therefore still be
    // `OutputNone` on entry.
    bool _readOutput() {
        std::string& path = _directive.path;
        if (_reader.Accept('$')) {
            std::string word;
            // The result can be ignored: a failed read empties the word, which then matches
            // neither name and is refused below.
            _reader.ReadWord(word, outputWordCapacity);
            if (str::equalsI(word, "self")) {
                _directive.outputKind = Directive::OutputSelf;
            } else if (str::equalsI(word, "primary")) {
                _directive.outputKind = Directive::OutputPrimary;
            }
        } else if (!_reader.ReadQuoted(path, ovsMaxPath)) {
            return false;
        } else if (!path.empty() && path != "./" && path != ".\\") {
            _directive.outputKind = Directive::OutputPath;
        }
        return _directive.outputKind != Directive::OutputNone ||
               _reader.Refuse("Obsolete syntax. Use $self or $primary to specify output sbf file");
    }

    // Options may come in any order and may repeat; the id of the last deepnoshare counts.
    bool _readOptions() {
        std::string word;
        while (_reader.SkipSpaces()) {
            if (!_reader.ReadWord(word, keywordCapacity)) {
                return false;
            }
            bool const isDeep = str::equalsI(word, "deepnoshare");
            if (!isDeep && !str::equalsI(word, "noshare")) {
                return _reader.Refuse("E407: NoShare/DeepNoShare/Independence Keyword expected");
            }
            // Set for both words, as deepnoshare implies noshare. A directive read from
            // "deepnoshare 7" is therefore written as "noshare deepnoshare 7".
            _directive.noShare = true;
            if (isDeep && !_readDeepNoShareId()) {
                return false;
            }
        }
        return true;
    }

    bool _readDeepNoShareId() {
        std::string word;
        if (!_reader.ReadWord(word, keywordCapacity)) {
            return _reader.Refuse("E409: invalid DeepNoShare parameters");
        }
        int id = 0;
        _directive.isUnique = str::equalsI(word, "generate_unique");
        if (_directive.isUnique) {
            // Counts up from 1 << 30, which is 1073741824. The counter is atomic, so readers on
            // different threads draw different ids.
            id = nextUniqueId++;
        } else {
            // On a word that is no number, or one too large for an int, `from_chars` leaves `id`
            // at 0. The range check below then refuses it, just as it refuses "0" and "-3".
            std::from_chars(word.data(), word.data() + word.size(), id);
        }
        _directive.deepNoShareId = id;
        return id >= 1 ||
               _reader.Refuse("E408: DeepNoShare ID - invalid integer parameter or value is out of range");
    }

    bool _readDataFolderRoot() {
        std::string& path = _directive.path;
        if (!_reader.ReadQuoted(path, ovsMaxPath)) {
            return false;
        }
        // A relative root is taken from the place of the file being read. This has to happen
        // before the comparison below, which works on the final path.
        if (ovsPathIsRelative(path.c_str())) {
            path = pathBeside(_reader.GetName(), path.c_str());
        }
        // A second definition passes if it names the same path, so several files may repeat the
        // root as long as they agree.
        return _root.SetDataFolderRoot(path.c_str()) || path == _root.GetDataFolderRoot() ||
               _reader.Refuse("DataFolderRoot already defined. Prev - ", _root.GetDataFolderRoot(),
                              ". New - ", path.c_str());
    }

    bool _readDataFolder() {
        std::string& name = _directive.text;
        std::string& path = _directive.path;
        if (!_reader.ReadQuoted(name, nameCapacity) || !_reader.ReadQuoted(path, ovsMaxPath)) {
            return false;
        }
        // As with the root, repeating a name with the same path is accepted, and another path for
        // it is refused. The path is entered exactly as written.
        return _root.AddDataFolder(name.c_str(), path.c_str()) ||
               path == _root.FindDataFolder(name.c_str()) ||
               _reader.Refuse("DataFolder for '", name.c_str(), "' already defined");
    }

    _GSF_TEXT_READER& _reader;
    SYSTEM_ROOT& _root;
    Directive& _directive;
};

} // namespace

std::optional<Directive> Directive::read(_GSF_TEXT_READER& reader, SYSTEM_ROOT& root) {
    std::string word;
    // No check is needed: after a failed read the word is empty, matches no keyword and ends in
    // the refusal at the bottom.
    reader.ReadWord(word, nameCapacity);
    // Relies on `Comment` being the first kind and `DataFolder` the last, with no gaps between
    // them. A kind added after `DataFolder` would not be found.
    for (int kind = Comment; kind <= DataFolder; ++kind) {
        if (str::equalsI(word, keywordOf(static_cast<Kind>(kind)))) {
            Directive directive{static_cast<Kind>(kind), {reader.GetName(), reader.GetLineNumber()}};
            // The line must be used up completely; anything left after the last argument makes the
            // directive fail.
            bool const isSound = DirectiveReader(reader, root, directive).read() && reader.ExpectChar('\0');
            return isSound ? std::optional(std::move(directive)) : std::nullopt;
        }
    }
    reader.Refuse("E0405 Undefined keyword: ", word.c_str(), ". Keyword for header section expected");
    return std::nullopt;
}

} // namespace gsf2
