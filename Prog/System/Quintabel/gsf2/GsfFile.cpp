/*
 * Loads a setup file into a list of sections, finds them by kind and name, and writes them back.
 * `Load` takes over the stream of the given reader and passes each opening line to `_readSection`,
 * which has the matching section read its own lines up to ".End". The list keeps the order of the
 * file, and both writing and lookups follow it. Lookups all go through `_findAll`.
 */
#include "gsf2/GsfFile.h"

#include "fs/FileStreamMem.h"
#include "fs/FileTextWriter.h"
#include "gsf2/GsfTextReader.h"
#include "gsf2/Limits.h"
#include "gsf2/SystemRoot.h"
#include "ovs/Path.h"
#include "str/CString.h"

#include <algorithm>

namespace gsf2 {
namespace {

constexpr unsigned draftBlockSize = 4096;

bool writeHeading(fs::FILE_TEXT_WRITER& writer, std::string const& title) {
    return writer.Write(("//\n// " + title + "\n//\n").c_str());
}

} // namespace

// Longer names are cut to `ovsMaxPath` - 1 characters. Backslashes are then replaced, so "a\b.gsf"
// is known as "a/b.gsf".
GSF_FILE::GSF_FILE(SYSTEM_ROOT* root, char const* name)
    : _root(*root), _name(std::string_view(name).substr(0, ovsMaxPath - 1)) {
    std::ranges::replace(_name, '\\', '/');
}

// Uses the root, which must therefore outlive the file.
GSF_FILE::~GSF_FILE() {
    _root.UnregisterFile(*this);
}

bool GSF_FILE::Load(fs::FILE_TEXT_READER* source, int mask) {
    if (!source) {
        return false;
    }
    fs::Closing<_GSF_TEXT_READER> const reader = _GSF_TEXT_READER::Wrap(*source, _root);
    // Has to come before the first `ReadLine`, so that the root's settings hold for the whole
    // text.
    if (!_root.ConfigureReader(*reader)) {
        return false;
    }
    while (reader->ReadLine(true)) {
        if (!_readSection(*reader, mask)) {
            return false;
        }
    }
    _directiveSeen = reader->HasSeenDirective();
    // The loop ends in the same way whether the text is finished or reading broke off, so the
    // reader is asked which it was.
    return !reader->HasFailed();
}

bool GSF_FILE::_readSection(_GSF_TEXT_READER& reader, int mask) {
    if (!reader.Accept('.')) {
        return reader.Refuse("E0400 Dot with keyword expected");
    }
    std::string word;
    reader.ReadWord(word, keywordCapacity);
    // An empty word from a failed read matches no type and ends in the refusal below.
    auto const is = [&](GSF_SECTION::Type type) { return str::equalsI(word, GSF_SECTION::keywordOf(type)); };

    if (is(GSF_SECTION::Header)) {
        // A section left out by the mask must still be read past its ".End". Otherwise its content
        // would be taken for opening lines and refused for the missing dot. The mask bits are 1
        // for headers, 2 for setups and 8 for texts.
        return mask & LoadHeaders ? _append(std::make_unique<HEADER_SECTION>(_root), reader)
                                  : GSF_SECTION::Skip(reader);
    }
    if (is(GSF_SECTION::Setup)) {
        return mask & LoadSetups ? _append(std::make_unique<SETUP_SECTION>(), reader)
                                 : GSF_SECTION::Skip(reader);
    }
    if (is(GSF_SECTION::Text)) {
        return mask & LoadTexts ? _append(std::make_unique<TEXT_SECTION>(), reader)
                                : GSF_SECTION::Skip(reader);
    }
    // Known but not kept, whatever the mask says; it has no bit of its own.
    if (is(GSF_SECTION::Dialog)) {
        return GSF_SECTION::Skip(reader);
    }
    return reader.Refuse("E0401 Undefined keyword: ", word.c_str(), ". Header/Setup/Dialog/Text expected");
}

// The section joins the list only once it is complete. One that fails is destroyed here, and those
// before it stay.
bool GSF_FILE::_append(std::unique_ptr<GSF_SECTION> section, _GSF_TEXT_READER& reader) {
    if (!section->Read(reader)) {
        return false;
    }
    _sections.push_back(std::move(section));
    return true;
}

bool GSF_FILE::Save(char const* path, ovs::OUTPUT* sink) const {
    fs::Closing<fs::FILE_TEXT_WRITER> const draft(
        fs::FILE_TEXT_WRITER::OpenMemory(path, draftBlockSize, sink));
    // All sections are written to memory first, so one without a written form fails before the
    // target is touched. `Write` also turns down a null draft, which makes this check necessary
    // before `GetStream`.
    if (!Write(draft.get())) {
        return false;
    }
    auto& bytes = *static_cast<fs::FILE_STREAM_MEM*>(draft->GetStream());
    // Anything less than the full size counts as a failure.
    return bytes.SaveToFile(path) == bytes.GetFileSize();
}

bool GSF_FILE::Write(fs::FILE_TEXT_WRITER* writer) const {
    if (!writer || !writeHeading(*writer, "ORVEL Studio Game Setup Format version 2.0")) {
        return false;
    }
    for (auto const& section : _sections) {
        std::string const keyword = GSF_SECTION::keywordOf(section->GetType());
        if (!writer->Write("\n") || !writeHeading(*writer, keyword + " section") || !section->Write(writer)) {
            return false;
        }
    }
    return writer->Write("\n") && writeHeading(*writer, "End of file");
}

template <class Section>
std::vector<Section const*> GSF_FILE::_findAll(char const* name) const {
    std::vector<Section const*> found;
    for (auto const& section : _sections) {
        // A null name takes every section of the kind, while an empty one takes just the unnamed.
        // The type check comes first and is what makes the cast below valid.
        if (section->GetType() == Section::type && (!name || str::equalsI(section->GetName(), name))) {
            found.push_back(static_cast<Section const*>(section.get()));
        }
    }
    return found;
}

// The index counts matches, not places in the file: index 1 with "Low" is the second section of
// that name and kind. A negative index gives null, like one past the end.
template <class Section>
Section const* GSF_FILE::_find(int index, char const* name) const {
    std::vector<Section const*> const found = _findAll<Section>(name);
    return index >= 0 && index < std::ssize(found) ? found[index] : nullptr;
}

std::vector<SETUP_SECTION const*> GSF_FILE::GetSetupSections(char const* name) const {
    return _findAll<SETUP_SECTION>(name);
}

std::vector<HEADER_SECTION const*> GSF_FILE::GetHeaderSections(char const* name) const {
    return _findAll<HEADER_SECTION>(name);
}

SETUP_SECTION const* GSF_FILE::GetSetupSection(int index, char const* name) const {
    return _find<SETUP_SECTION>(index, name);
}

HEADER_SECTION const* GSF_FILE::GetHeaderSection(int index, char const* name) const {
    return _find<HEADER_SECTION>(index, name);
}

TEXT_SECTION const* GSF_FILE::FindTextSection(char const* name) const {
    return _find<TEXT_SECTION>(0, name);
}

} // namespace gsf2
