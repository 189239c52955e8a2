#pragma once

#include "cstl/WeakHandle.h"
#include "lang/LangCp.h"
#include "lang/LangTableFormat.h"

#include <string>
#include <utility>
#include <vector>

namespace ovs {

/// One loaded file of translations, which maps the CRC-32 of a string id to a UTF-16 text.
/// The texts belong to the table and last until it is unloaded. Any thread may look them up.
class LANG_TABLE : public cstl::HandleTarget<LANG_TABLE> {
public:
    /// The code page converts the text of old files and the narrow results. Both arguments may be null.
    LANG_TABLE(LANG_CP const* codePage, char const* path) : _codePage(codePage), _path(path ? path : "") {}

    /// Reads a file through the mount table, and logs nothing. False when a table is loaded already, and for
    /// a missing or damaged file, which leaves the table empty.
    bool load(char const* path);
    void unload() { _contents = {}; }
    bool isLoaded() const { return getCount() != 0; }

    /// Each answers null for an unknown id.
    utils::Utf16 const* find(char const* id) const;
    utils::Utf16 const* findById(uint32_t id) const;
    /// The id's units are hashed as little-endian byte pairs.
    utils::Utf16 const* findWide(utils::Utf16 const* id) const;

    /// The text in the table's code page; empty for an unknown id.
    void getText(char* destination, unsigned size, char const* id) const;

    /// The language's name; null while nothing is loaded.
    utils::Utf16 const* getName() const { return isLoaded() ? _contents.name.data() : nullptr; }
    size_t getCount() const { return _contents.entries.size(); }
    uint32_t getVersion() const { return _contents.version; }
    /// As given at construction.
    char const* getPath() const { return _path.c_str(); }

private:
    friend class LangTableParser;

    struct Entry {
        /// The order of the entries.
        std::pair<uint32_t, uint32_t> key() const { return {id, second}; }

        uint32_t id;
        uint32_t second; ///< only entries where this is 0 are found
        size_t text;     ///< where it starts in `units`
    };

    struct Contents {
        uint32_t version = langtable::currentVersion;
        std::vector<utils::Utf16> name;
        std::vector<Entry> entries;
        /// Holds the texts, and ends with a terminator.
        std::vector<utils::Utf16> units;
    };

    LANG_CP const* _codePage;
    std::string _path;
    Contents _contents;
};

} // namespace ovs
