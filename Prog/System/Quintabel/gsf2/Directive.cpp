// The written form of directives. DirectiveReader.cpp reads it.

#include "gsf2/Directive.h"

namespace gsf2 {
namespace {

// ForceOutput has 11 letters and is the longest keyword that reaches the output padded, so 12
// leaves at least one space before the argument.
constexpr size_t keywordColumnWidth = 12;

std::string withSection(std::string const& file, std::string const& section) {
    return section.empty() ? file : file + ":" + section;
}

std::string quoted(std::string const& text) {
    return '"' + text + '"';
}

std::string quoted(SectionReference const& reference) {
    return quoted(withSection(reference.file, reference.section));
}

// The file field counts only for `TargetFile`; the other kinds are written as a word. `TargetThis`
// with the section "Low" gives This:Low in a reference and this:Low in an include.
std::string targetOf(Directive const& directive, char const* thisWord) {
    if (directive.targetKind == Directive::TargetFile) {
        return quoted(directive.target);
    }
    return withSection(directive.targetKind == Directive::TargetThis ? thisWord : "Null",
                       directive.target.section);
}

std::string outputOf(Directive const& directive) {
    if (directive.outputKind == Directive::OutputPath) {
        return quoted(directive.path);
    }
    return directive.outputKind == Directive::OutputSelf ? "$self" : "$primary";
}

// Commas separate source, target and output, while the options follow after spaces, which is how
// the reader tells them apart. A full one looks like "a.gsf:Low", This:High, $self noshare
// deepnoshare 7.
std::string referenceOf(Directive const& directive) {
    std::string text = quoted(directive.source) + ", " + targetOf(directive, "This");
    if (directive.outputKind != Directive::OutputNone) {
        text += ", " + outputOf(directive);
    }
    if (directive.noShare) {
        text += " noshare";
    }
    if (directive.deepNoShareId >= 1) {
        text += " deepnoshare " + std::to_string(directive.deepNoShareId);
    }
    return text;
}

} // namespace

char const* Directive::keywordOf(Kind kind) {
    // Indexed by `Kind`, so the order must be that of the enum. `Directive::read` finds the kind
    // through the same table.
    constexpr char const* keywords[] = {"Comment",        "Depend",    "Include",  "Ref",
                                        "LoadRef",        "ExportRef", "DelayRef", "ForceOutput",
                                        "DataFolderRoot", "DataFolder"};
    return keywords[kind];
}

std::optional<std::string> Directive::format() const {
    std::string keyword = keywordOf(kind);
    keyword.resize(keywordColumnWidth, ' ');
    switch (kind) {
    case Comment:
        // The text goes out without quotes because the reader takes the whole rest of the line as
        // the comment. The leading line break sets it apart from the directive before.
        return "\nComment " + text + "\n";
    case Depend:
        return keyword + quoted(source) + "\n";
    case Include:
        return keyword + targetOf(*this, "this") + "\n";
    case Ref:
    case LoadRef:
    case ExportRef:
    case DelayRef:
        return keyword + referenceOf(*this) + "\n";
    case ForceOutput:
        return keyword + outputOf(*this) + "\n";
    default:
        // The data folder kinds end here, so a caller must check the result before using it.
        return std::nullopt;
    }
}

} // namespace gsf2
