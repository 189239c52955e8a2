/*
 * Loads a language file into a table of entries and text units, and finds texts by a numeric id
 * computed from the name. The entries must be ordered by key, as the lookup is a binary search.
 */
#include "lang/LangTable.h"

#include "cstl/Crc32.h"
#include "fs/async/FileHandle.h"
#include "lang/LangTableParser.h"
#include "lang/WideText.h"

#include <algorithm>

namespace ovs {

bool LANG_TABLE::load(char const* path) {
    if (!path || isLoaded()) {
        return false;
    }
    auto const file = fs::async::readWholeFile(path);
    if (!file || !LangTableParser(*file, path, _codePage, _contents).parse()) {
        // The parser is given _contents itself, so a failed parse may have left entries in it.
        unload();
        return false;
    }
    return true;
}

utils::Utf16 const* LANG_TABLE::find(char const* id) const {
    return id ? findById(typeIdOfName(id)) : nullptr;
}

utils::Utf16 const* LANG_TABLE::findById(uint32_t id) const {
    std::pair<uint32_t, uint32_t> const wanted(id, 0);
    auto const entry = std::ranges::lower_bound(_contents.entries, wanted, {}, &Entry::key);
    // lower_bound gives the first key not below the wanted one, so equality must be checked: with
    // ids 5 and 9, a search for 7 stops at 9.
    return entry != _contents.entries.end() && entry->key() == wanted ? &_contents.units[entry->text]
                                                                      : nullptr;
}

utils::Utf16 const* LANG_TABLE::findWide(utils::Utf16 const* id) const {
    return id ? findById(crc32Block(id, utils::wideText(id).size_bytes())) : nullptr;
}

void LANG_TABLE::getText(char* destination, unsigned size, char const* id) const {
    if (!destination || size == 0) {
        return;
    }
    // Emptied first because fromUnicode returns without writing when find gives null, as for an
    // unknown id.
    destination[0] = '\0';
    if (_codePage) {
        _codePage->fromUnicode(find(id), destination, size);
    }
}

} // namespace ovs
