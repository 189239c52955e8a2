#pragma once

#include "lang/LangTableFormat.h"

#include <cstddef>
#include <map>
#include <string>
#include <vector>

namespace builder {

/// Writes a language table (".tbl") in the current format. Names and texts are UTF-8.
class LanguageTable {
public:
    /// With an empty name the table is called after its file.
    explicit LanguageTable(std::string_view name, ovs::langtable::KeyStream keys = {0x5A17, 0x0139})
        : _name(name), _keys(keys) {}

    /// A later text for the same id replaces the earlier.
    void add(std::string_view id, std::string_view text);
    void addById(uint32_t id, std::string_view text) { _texts[id] = text; }

    std::vector<std::byte> build() const;

private:
    std::string _name;
    ovs::langtable::KeyStream _keys;
    std::map<uint32_t, std::string> _texts;
};

} // namespace builder
