/*
 * Collects setup sections into one ordered list and answers value lookups from the first section
 * that has the value. `AttachSetup` adds a file's own sections, then follows its includes through
 * `_attachIncludes` and `_attachInclude`, which calls `AttachSetup` again for the included file.
 * The open headers and the include count are shared by the whole recursion and bound it. The list
 * holds plain pointers; a section belongs to its file unless it was handed over through the owning
 * `AddSection`.
 */
#include "gsf2/ExporterItem.h"

#include "gsf2/SystemRoot.h"
#include "ovs/Output.h"

#include <algorithm>

namespace gsf2 {
namespace {

/// Real configurations follow a handful. It bounds both how deep includes lead and how many there are.
constexpr size_t maxIncludes = 1000;
/// Each include can bring all sections of a file once more.
constexpr size_t maxSectionsBeforeInclude = 100'000;

bool refuse(ovs::OUTPUT* sink, char const* file, char const* problem) {
    if (sink) {
        sink->print(ovs::MSG_ERROR, "File ", file, problem);
    }
    return false;
}

// "this" leads back to the includer. A path that starts with "./" is taken from the includer's
// place, and any other goes to the root as written.
std::string includedPath(GSF_FILE const& includer, Directive const& include) {
    std::string const& path = include.target.file;
    if (include.targetKind == Directive::TargetThis) {
        return includer.GetName();
    }
    return path.starts_with("./") || path.starts_with(".\\") ? pathBeside(includer.GetName(), path.c_str())
                                                             : path;
}

} // namespace

bool EXPORTER_ITEM::AttachSetup(SYSTEM_ROOT const* root, ovs::OUTPUT* sink, GSF_FILE const* file,
                                char const* sectionName, bool fromInclude) {
    // Includes come through here too, so each one replaces the text section found before, with
    // null if it has none.
    _textSection = file->FindTextSection(sectionName);
    // The file's own sections must be added before any include is followed, because the first
    // match wins. With speed 5 here and speed 3 in an include, `GetFloat` gives 5.
    for (SETUP_SECTION const* const section : file->GetSetupSections(sectionName)) {
        AddSection(section, fromInclude);
    }
    for (HEADER_SECTION const* const header : file->GetHeaderSections(sectionName)) {
        if (!_attachIncludes(*root, sink, *file, *header)) {
            return false;
        }
    }
    return true;
}

bool EXPORTER_ITEM::_attachIncludes(SYSTEM_ROOT const& root, ovs::OUTPUT* sink, GSF_FILE const& file,
                                    HEADER_SECTION const& header) {
    // Compares headers, not files, so a file may include another section of itself. Only headers
    // still open count: including the same one twice in a row is allowed, reaching it from within
    // itself is not.
    if (std::ranges::find(_openHeaders, &header) != _openHeaders.end()) {
        return refuse(sink, file.GetName(), " includes itself");
    }
    _openHeaders.push_back(&header);
    // Other kinds of directive count as done. The first include that fails ends the walk.
    bool const attached = std::ranges::all_of(header.GetItems(), [&](Directive const& directive) {
        return directive.kind != Directive::Include || _attachInclude(root, sink, file, directive);
    });
    // Runs after a failure as well, so the list is balanced again for the next attach.
    _openHeaders.pop_back();
    return attached;
}

bool EXPORTER_ITEM::_attachInclude(SYSTEM_ROOT const& root, ovs::OUTPUT* sink, GSF_FILE const& file,
                                   Directive const& include) {
    // The 1000th include passes and the 1001st is refused. The count runs on over all attaches of
    // this item.
    if (++_includeCount > maxIncludes || _records.size() > maxSectionsBeforeInclude) {
        return refuse(sink, file.GetName(), " includes too many others");
    }
    GSF_FILE const* const included = root.FindFile(includedPath(file, include).c_str());
    if (!included) {
        return refuse(sink, include.target.file.c_str(), " not found");
    }
    return AttachSetup(&root, sink, included, include.target.section.c_str(), true);
}

void EXPORTER_ITEM::AddSection(std::unique_ptr<SETUP_SECTION> section, bool fromInclude) {
    // The pointer has to be recorded before the move, which leaves `section` null. The object
    // itself stays where it is.
    AddSection(section.get(), fromInclude);
    _ownedSections.push_back(std::move(section));
}

void EXPORTER_ITEM::SetFolder(char const* folder) {
    if (folder) {
        _folder = folder;
    }
}

template <class Value>
bool EXPORTER_ITEM::_get(bool (SETUP_SECTION::*getter)(char const*, Value*, int) const, char const* name,
                         Value* out, int index, bool reverse) const {
    // Stops at the first section whose getter succeeds, which gives earlier sections precedence.
    bool const found = std::ranges::any_of(
        _records, [&](SectionRecord const& record) { return (record.section->*getter)(name, out, index); });
    if (found && reverse) {
        // Swaps the bytes in place: 0x11223344 becomes 0x44332211. It is done only for a value
        // that was found, as `out` must otherwise stay untouched.
        std::ranges::reverse(std::as_writable_bytes(std::span(out, 1)));
    }
    return found;
}

bool EXPORTER_ITEM::GetInt(char const* name, int32_t* out, int index, bool reverse) const {
    return _get(&SETUP_SECTION::GetInt, name, out, index, reverse);
}

bool EXPORTER_ITEM::GetFloat(char const* name, float* out, int index, bool reverse) const {
    return _get(&SETUP_SECTION::GetFloat, name, out, index, reverse);
}

bool EXPORTER_ITEM::GetARGB(char const* name, uint32_t* out, int index, bool reverse) const {
    return _get(&SETUP_SECTION::GetARGB, name, out, index, reverse);
}

bool EXPORTER_ITEM::GetBool(char const* name, bool* out, int index) const {
    return _get(&SETUP_SECTION::GetBool, name, out, index, false);
}

bool EXPORTER_ITEM::GetText(char const* name, char const** out, int index) const {
    // Never reversed, because the value is a pointer and not the text itself.
    return _get(&SETUP_SECTION::GetText, name, out, index, false);
}

} // namespace gsf2
