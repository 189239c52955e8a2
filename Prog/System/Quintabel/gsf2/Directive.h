#pragma once

#include "gsf2/GsfSection.h"

#include <optional>

namespace gsf2 {

class SYSTEM_ROOT;

/// A file and, unless it is empty, one of its sections.
struct SectionReference {
    std::string file;
    std::string section;
};

/// One line of a header section. Only the fields of its kind are set.
struct Directive {
    enum Kind {
        Comment,
        Depend,
        Include,
        Ref,
        LoadRef,
        ExportRef,
        DelayRef,
        ForceOutput,
        DataFolderRoot,
        DataFolder
    };
    enum TargetKind { TargetNull, TargetThis, TargetFile };
    enum OutputKind { OutputNone, OutputSelf, OutputPrimary, OutputPath };

    /// Reads the current line, and enters data folders into `root`. The reader has reported a failure.
    static std::optional<Directive> read(_GSF_TEXT_READER& reader, SYSTEM_ROOT& root);
    /// The text that `read` takes back. The two kinds about data folders have none.
    std::optional<std::string> format() const;

    static char const* keywordOf(Kind kind);

    Kind kind = Comment;
    SourcePosition position = {};

    /// A comment, or the name of a data folder.
    std::string text = {};
    /// What a reference or a dependency names.
    SectionReference source = {};
    /// What is included, or where a reference leads. An included `TargetThis` has the file "this".
    TargetKind targetKind = TargetNull;
    SectionReference target = {};
    /// The resource file that a reference goes to.
    OutputKind outputKind = OutputNone;
    /// Of that output, or of a data folder.
    std::string path = {};

    bool noShare = false;
    /// 0 for none.
    int deepNoShareId = 0;
    /// The id was generated.
    bool isUnique = false;
};

} // namespace gsf2
