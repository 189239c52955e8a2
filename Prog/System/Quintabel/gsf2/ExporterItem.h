#pragma once

#include "gsf2/GsfFile.h"

namespace gsf2 {

/// One configuration: setup sections of a file, followed by those that it includes. The getters ask them in
/// that order, so a file overrides what it includes. It must not outlive the files.
class EXPORTER_ITEM {
public:
    struct SectionRecord {
        SETUP_SECTION const* section;
        bool fromInclude;
    };

    /// Adds the file's setup sections of this name, and follows the Include directives of its header sections
    /// of that name. After a failure, which `sink` hears of, the sections so far stay.
    bool AttachSetup(SYSTEM_ROOT const* root, ovs::OUTPUT* sink, GSF_FILE const* file,
                     char const* sectionName = "", bool fromInclude = false);

    void AddSection(SETUP_SECTION const* section, bool fromInclude) {
        _records.push_back({section, fromInclude});
    }
    /// The same for a section that the item is to own.
    void AddSection(std::unique_ptr<SETUP_SECTION> section, bool fromInclude);

    std::span<SectionRecord const> GetSections() const { return _records; }
    /// That of the file attached last; may be null.
    TEXT_SECTION const* GetTextSection() const { return _textSection; }

    /// The folder that the configuration belongs to. Null changes nothing.
    void SetFolder(char const* folder);
    char const* GetFolder() const { return _folder.c_str(); }

    /// False, leaving `out` alone, when no section has the value. `reverse` swaps the value's byte order.
    bool GetInt(char const* name, int32_t* out, int index = scalar, bool reverse = false) const;
    bool GetFloat(char const* name, float* out, int index = scalar, bool reverse = false) const;
    bool GetARGB(char const* name, uint32_t* out, int index = scalar, bool reverse = false) const;
    bool GetBool(char const* name, bool* out, int index = scalar) const;
    bool GetText(char const* name, char const** out, int index = scalar) const;

private:
    template <class Value>
    bool _get(bool (SETUP_SECTION::*getter)(char const*, Value*, int) const, char const* name, Value* out,
              int index, bool reverse) const;

    bool _attachIncludes(SYSTEM_ROOT const& root, ovs::OUTPUT* sink, GSF_FILE const& file,
                         HEADER_SECTION const& header);
    bool _attachInclude(SYSTEM_ROOT const& root, ovs::OUTPUT* sink, GSF_FILE const& file,
                        Directive const& include);

    std::vector<SectionRecord> _records;
    std::vector<std::unique_ptr<SETUP_SECTION>> _ownedSections;
    TEXT_SECTION const* _textSection = nullptr;
    std::string _folder;
    /// The headers whose directives are being followed, outermost first.
    std::vector<HEADER_SECTION const*> _openHeaders;
    /// The Include directives followed so far.
    size_t _includeCount = 0;
};

} // namespace gsf2
