#pragma once

#include "gmp/Handlers.h"
#include "lang/LangTable.h"

#include <memory>
#include <string>
#include <vector>

namespace gprj {

/// The language component: it finds the tables of the selected language, "/<folder>/<language>/<table>", and
/// owns those that are loaded. The kernel has the one instance; others reach it through `LANGUAGE_IO`.
///
/// It also serves `SetLanguage <name>`, which writes the setting "DefaultLanguage" and selects anew.
class LANGUAGE_CLASS final : private gmp::HDL_CMD_MANAGER {
public:
    /// Needs the settings store.
    explicit LANGUAGE_CLASS(char const* folder);
    ~LANGUAGE_CLASS() override;

private:
    friend class LANGUAGE_IO;

    struct NamedTable {
        std::string name;
        std::unique_ptr<ovs::LANG_TABLE> table;
    };

    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;

    bool _select(char const* language);
    std::unique_ptr<ovs::LANG_TABLE> _load(char const* language, char const* tableName) const;

    std::string _folder;
    std::string _selectedLangName = "Unknown";
    std::unique_ptr<ovs::LANG_TABLE> _defaultTable;
    std::vector<NamedTable> _tableList;
};

/// The game's texts. Without a language component every call fails gently. Tables are selected, loaded and
/// unloaded on the main thread; a text lasts as long as its table.
class LANGUAGE_IO {
public:
    static bool exists() { return _pClass != nullptr; }

    /// Loads "common.tbl" of the language that the setting "DefaultLanguage" names, as the default table. A
    /// failure keeps the previous language; other loaded tables stay as they are.
    static bool SelectLanguage();
    /// "Unknown" until a selection has succeeded.
    static char const* getSelectedLangName();
    static ovs::LANG_TABLE* getDefaultTable();

    /// Loads a further table, such as "shop.tbl", of the selected language, in the place of the one that it
    /// has loaded under this name before. Null, and logged, on failure, which keeps that one.
    static ovs::LANG_TABLE* LoadTbl(char const* tableName);
    /// False when the table didn't come from `LoadTbl`.
    static bool UnloadTbl(ovs::LANG_TABLE const* table);
    /// All that came from `LoadTbl`.
    static void unloadTables();

    /// Looks in the default table, then in the others in the order of their loading. Null for an unknown key,
    /// and while there is no default table.
    static utils::Utf16 const* findString(char const* key);

private:
    friend class LANGUAGE_CLASS;

    static inline LANGUAGE_CLASS* _pClass = nullptr;
};

namespace helpers {

/// The key's text; for an unknown key, which is logged, the key itself converted into the buffer.
utils::Utf16 const* getLocalizedStringIfExists(char const* key, utils::Utf16* buffer, unsigned maxUnits);

/// Converts UTF-8 into a buffer of `size` bytes and returns it; null for malformed text. A text that is too
/// long is cut, with a warning.
utils::Utf16* convertCharToWChar(char const* text, utils::Utf16* buffer, size_t size);

} // namespace helpers
} // namespace gprj
