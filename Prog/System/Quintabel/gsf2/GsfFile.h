#pragma once

#include "gsf2/HeaderSection.h"
#include "gsf2/SetupSection.h"
#include "gsf2/TextSection.h"

namespace ovs {
class OUTPUT;
}

namespace gsf2 {

/// The sections of one setup file. Section names compare in any case, and the empty name finds the unnamed
/// ones. One thread at a time.
///
///     SYSTEM_ROOT root;
///     GSF_FILE file(&root, path);
///     fs::Closing<fs::FILE_TEXT_READER> const reader(
///         fs::FILE_TEXT_READER_C::OpenMemory(path, text, size, &log));
///     EXPORTER_ITEM item;
///     if (file.Load(reader.get(), file.LoadAll) && item.AttachSetup(&root, &log, &file)) {
///         item.GetFloat("speed", &speed);
///     }
class GSF_FILE {
public:
    enum LoadMask {
        LoadHeaders = 1 << GSF_SECTION::Header,
        LoadSetups = 1 << GSF_SECTION::Setup,
        LoadTexts = 1 << GSF_SECTION::Text,
        LoadAll = LoadHeaders | LoadSetups | LoadTexts
    };

    GSF_FILE(SYSTEM_ROOT* root, char const* name);
    GSF_FILE(GSF_FILE const&) = delete;
    GSF_FILE& operator=(GSF_FILE const&) = delete;
    ~GSF_FILE();

    /// Appends the sections of the kinds in `mask` and passes over the others. After a failure, which is
    /// reported through `reader`, those before it stay. The reader's stream is used up and destroyed; the
    /// reader itself is still the caller's to close.
    bool Load(fs::FILE_TEXT_READER* reader, int mask);

    /// Writes through `fs::System`. A file that has no written form leaves the target as it was.
    bool Save(char const* path, ovs::OUTPUT* sink) const;
    bool Save(ovs::OUTPUT* sink) const { return Save(GetName(), sink); }
    bool Write(fs::FILE_TEXT_WRITER* writer) const;

    /// With '/' for every separator.
    char const* GetName() const { return _name.c_str(); }
    /// Whether the text used the preprocessor, whose directives `Save` would lose.
    bool HasSeenDirective() const { return _directiveSeen; }

    /// `index` counts the sections of this name, or all of the kind for a null name. Null past the last.
    SETUP_SECTION const* GetSetupSection(int index, char const* name) const;
    HEADER_SECTION const* GetHeaderSection(int index, char const* name) const;

    /// All that the two above give for this name, in that order.
    std::vector<SETUP_SECTION const*> GetSetupSections(char const* name) const;
    std::vector<HEADER_SECTION const*> GetHeaderSections(char const* name) const;

    SETUP_SECTION const* FindSetupSection(char const* name) const { return GetSetupSection(0, name); }
    TEXT_SECTION const* FindTextSection(char const* name) const;

private:
    template <class Section>
    std::vector<Section const*> _findAll(char const* name) const;
    template <class Section>
    Section const* _find(int index, char const* name) const;

    bool _readSection(_GSF_TEXT_READER& reader, int mask);
    bool _append(std::unique_ptr<GSF_SECTION> section, _GSF_TEXT_READER& reader);

    SYSTEM_ROOT& _root;
    std::string _name;
    std::vector<std::unique_ptr<GSF_SECTION>> _sections;
    bool _directiveSeen = false;
};

} // namespace gsf2
