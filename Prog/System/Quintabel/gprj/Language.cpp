/*
 * Keeps one default table and a list of further tables, and looks texts up in them.
 * `LANGUAGE_CLASS` holds the state, while the static `LANGUAGE_IO` reaches it through a pointer
 * that is set only during that object's life. Constructing the component loads nothing: until
 * `SelectLanguage` or the command `SetLanguage` has succeeded, there is no default table and every
 * lookup gives null. Changing the language replaces the default table alone, so further tables
 * keep the old language's texts until they are loaded again.
 */
#include "gprj/Language.h"

#include "gprj/LogChannel.h"
#include "lang/StringTranslator.h"
#include "ovs/Log.h"
#include "ovs/Settings.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

#include <algorithm>
#include <cstring>

namespace gprj {
namespace {

constexpr char const* languageSetting = "DefaultLanguage";
constexpr char const* defaultTableName = "common.tbl";
constexpr size_t languageNameSize = 128;

} // namespace

LANGUAGE_CLASS::LANGUAGE_CLASS(char const* folder) : _folder(folder) {
    ovssSetDefault(ovssCreateKeyString(nullptr, languageSetting, languageNameSize), "English");
    LANGUAGE_IO::_pClass = this;
    // From here on the string translator finds its texts in these tables; the destructor takes the
    // hook back before the tables go.
    cstl::StringTranslator::findTranslation = LANGUAGE_IO::findString;
}

LANGUAGE_CLASS::~LANGUAGE_CLASS() {
    cstl::StringTranslator::findTranslation = nullptr;
    LANGUAGE_IO::_pClass = nullptr;
}

gmp::CommandResult LANGUAGE_CLASS::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    if (!str::equalsI(commandWord, "SetLanguage")) {
        return gmp::CMD_NOT_MINE;
    }
    char const* const language = tokens.getToken(1);
    if (!language || !_select(language)) {
        return gmp::CMD_FAILED;
    }
    // Written only after the tables were found, so a mistyped name changes neither the setting nor
    // the language in use.
    ovssWriteString(nullptr, languageSetting, language);
    return gmp::CMD_DONE;
}

// The new table is loaded before anything is replaced, which is what keeps the old language on
// failure. On success the old default table is destroyed, and with it the texts that callers may
// still hold.
bool LANGUAGE_CLASS::_select(char const* language) {
    std::unique_ptr<ovs::LANG_TABLE> table = _load(language, defaultTableName);
    if (!table) {
        return false;
    }
    _defaultTable = std::move(table);
    _selectedLangName = language;
    return true;
}

std::unique_ptr<ovs::LANG_TABLE> LANGUAGE_CLASS::_load(char const* language, char const* tableName) const {
    // Folder "texts", language "English" and table "shop.tbl" give "/texts/English/shop.tbl".
    std::string const path = "/" + _folder + "/" + language + "/" + tableName;
    auto table = std::make_unique<ovs::LANG_TABLE>(&ovs::LangCPUnicodeWE1252, path.c_str());
    if (!table->load(path.c_str())) {
        OVS_LOG_ERROR(logChannel) << "cannot load language table " << path;
        return nullptr;
    }
    return table;
}

bool LANGUAGE_IO::SelectLanguage() {
    char language[languageNameSize];
    return _pClass && ovssReadString(nullptr, languageSetting, language, sizeof language) &&
           _pClass->_select(language);
}

char const* LANGUAGE_IO::getSelectedLangName() {
    return _pClass ? _pClass->_selectedLangName.c_str() : "Unknown";
}

ovs::LANG_TABLE* LANGUAGE_IO::getDefaultTable() {
    return _pClass ? _pClass->_defaultTable.get() : nullptr;
}

ovs::LANG_TABLE* LANGUAGE_IO::LoadTbl(char const* tableName) {
    std::unique_ptr<ovs::LANG_TABLE> table =
        _pClass && tableName ? _pClass->_load(getSelectedLangName(), tableName) : nullptr;
    if (!table) {
        return nullptr;
    }
    std::vector<LANGUAGE_CLASS::NamedTable>& tables = _pClass->_tableList;
    auto namesake = std::ranges::find(tables, tableName, &LANGUAGE_CLASS::NamedTable::name);
    // A table loaded again keeps its place in the list, and so its rank in lookups. Its old object
    // is destroyed, so pointers to it and to its texts end here. Names are compared with case.
    if (namesake == tables.end()) {
        namesake = tables.insert(tables.end(), {tableName, nullptr});
    }
    namesake->table = std::move(table);
    return namesake->table.get();
}

// The default table isn't in the list, so it can't be unloaded this way. Null matches nothing, as
// `LoadTbl` fills every entry that it adds.
bool LANGUAGE_IO::UnloadTbl(ovs::LANG_TABLE const* table) {
    auto const isTable = [table](auto const& listed) { return listed.table.get() == table; };
    return _pClass && std::erase_if(_pClass->_tableList, isTable) > 0;
}

void LANGUAGE_IO::unloadTables() {
    if (_pClass) {
        _pClass->_tableList.clear();
    }
}

utils::Utf16 const* LANGUAGE_IO::findString(char const* key) {
    // Without a default table the further ones aren't searched either, even if some are loaded.
    if (!getDefaultTable()) {
        return nullptr;
    }
    if (utils::Utf16 const* const text = getDefaultTable()->find(key)) {
        return text;
    }
    for (auto const& [name, table] : _pClass->_tableList) {
        if (utils::Utf16 const* const text = table->find(key)) {
            return text;
        }
    }
    return nullptr;
}

namespace helpers {

// The result is either a text owned by a table, with the buffer untouched, or the buffer itself,
// so callers must use the returned pointer and not the buffer.
utils::Utf16 const* getLocalizedStringIfExists(char const* key, utils::Utf16* buffer, unsigned maxUnits) {
    if (utils::Utf16 const* const text = LANGUAGE_IO::findString(key)) {
        return text;
    }
    OVS_LOG_ERROR(logChannel) << "Error: unable to find str in texts: '" << key << "'.";
    ovs::LangCPUnicodeWE1252.toUnicode(key ? key : "", buffer, maxUnits);
    return buffer;
}

utils::Utf16* convertCharToWChar(char const* text, utils::Utf16* buffer, size_t size) {
    // The size is in bytes: 16 bytes hold 8 units, which is 7 of text and the terminator.
    size_t const capacity = size / sizeof(utils::Utf16);
    if (!text || capacity == 0) {
        return nullptr;
    }
    size_t const length = std::strlen(text);
    // UTF-8 never needs fewer bytes than UTF-16 needs units, so a text with fewer bytes than the
    // capacity is sure to fit.
    if (length >= capacity) {
        OVS_LOG_WARNING(logChannel) << "Buffer size is not enough to convert '" << text << "'.";
    }
    char const* source = text;
    utils::Utf16* end = buffer;
    utils::UtfResult const result = utils::convertUtf8ToUtf16(&source, text + length, &end,
                                                              buffer + capacity - 1, utils::UtfMode::Strict);
    *end = 0;
    // Running out of room counts as success and returns the cut text. For malformed text the
    // buffer still holds, terminated, what was converted before the error.
    if (result != utils::UtfResult::Complete && result != utils::UtfResult::TargetExhausted) {
        OVS_LOG_ERROR(logChannel) << "Malformed UTF-8 in '" << text << "'.";
        return nullptr;
    }
    return buffer;
}

} // namespace helpers
} // namespace gprj
