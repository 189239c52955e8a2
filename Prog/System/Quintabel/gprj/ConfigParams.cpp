/*
 * Turns the commands `Set` and `SetEx` into settings and folder aliases. A setting that exists
 * keeps its type, and the new value must parse as that type; a setting that doesn't exist is first
 * created with a type guessed from the value, then written by the same path. Aliases are only ever
 * appended, so their order is the order of the commands, and `EnumFolder` counts through it.
 */
#include "gprj/ConfigParams.h"

#include "ovs/Settings.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

#include <charconv>
#include <cmath>
#include <optional>

namespace gprj {
namespace {

/// Nothing unless the whole text is one finite number.
template <class Number>
std::optional<Number> parse(std::string_view text) {
    // "1.5" read as an int stops at the point and "12px" at the "p", so both are refused because
    // the end isn't reached. The finite check is for floats, where "inf" and "nan" parse.
    Number number{};
    auto const [end, error] = std::from_chars(text.begin(), text.end(), number);
    return error == std::errc() && end == text.end() && std::isfinite(number) ? std::optional(number)
                                                                              : std::nullopt;
}

/// Quotes make a text of what would be a number.
ovssOPTION* createSettingFor(char const* name, std::string_view quotedValue) {
    // The narrower type is tried first, as every int would also pass as a float. So 5 makes an
    // int, 5.0 a float and "abc" a string; whole digits too large for an int make a float.
    if (parse<int>(quotedValue)) {
        return ovssCreateKeyInt(nullptr, name);
    }
    if (parse<float>(quotedValue)) {
        return ovssCreateKeyFloat(nullptr, name);
    }
    return ovssCreateKeyString(nullptr, name);
}

// Text that doesn't parse leaves the setting as it was.
template <class Number>
bool writeNumber(void (*write)(char const*, char const*, Number), char const* name, char const* text) {
    std::optional<Number> const number = parse<Number>(text);
    if (number) {
        write(nullptr, name, *number);
    }
    return number.has_value();
}

bool writeSetting(ovs::TOKEN_LIST const& tokens) {
    if (tokens.getCount() != 3) {
        return false;
    }
    char const* const name = tokens.getToken(1);
    char const* const value = tokens.getToken(2);
    ovssOPTION const* option = _ovssFindOption(name, false);
    // The unstripped token is used for the guess alone; the value written below is the plain one.
    if (!option) {
        option = createSettingFor(name, tokens.getToken(2, false));
    }
    switch (option ? option->type : OVSS_TYPE_NONE) {
    case OVSS_TYPE_INT:
        return writeNumber(ovssWriteInt, name, value);
    case OVSS_TYPE_FLOAT:
        return writeNumber(ovssWriteFloat, name, value);
    case OVSS_TYPE_STRING:
        ovssWriteString(nullptr, name, value);
        return true;
    default:
        return false;
    }
}

// A token that is left out counts as 0, while one that is there but isn't an integer gives nothing
// and so fails the command.
std::optional<int> optionalInteger(char const* token) {
    return token ? parse<int>(token) : 0;
}

} // namespace

CONFIG_PARAMS::CONFIG_PARAMS(ovs::TOKEN_LIST const& commandLine)
    : _devMode(commandLine.findToken("-dev") >= 0) {}

// The index drops only on a match, because the `&&` stops before it otherwise. With index 1 the
// first match lowers it to 0 and the second is returned. The pointer leads into the alias list, so
// don't keep it across a `SetEx`, which may move the entries. `extra` is written only when a
// folder is found.
char const* CONFIG_PARAMS::EnumFolder(char const* name, int index, int kind, int* extra) const {
    if (!name || index < 0) {
        return nullptr;
    }
    for (Alias const& alias : _aliases) {
        if (alias.kind == kind && str::equalsI(alias.name, name) && index-- == 0) {
            if (extra) {
                *extra = alias.extra;
            }
            return alias.folder.c_str();
        }
    }
    return nullptr;
}

gmp::CommandResult CONFIG_PARAMS::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    if (str::equalsI(commandWord, "Set")) {
        return gmp::commandResult(writeSetting(tokens));
    }
    if (str::equalsI(commandWord, "SetEx")) {
        return gmp::commandResult(_addAlias(tokens));
    }
    return gmp::CMD_NOT_MINE;
}

bool CONFIG_PARAMS::_addAlias(ovs::TOKEN_LIST const& tokens) {
    std::optional<int> const kind = optionalInteger(tokens.getToken(3));
    std::optional<int> const extra = optionalInteger(tokens.getToken(4));
    if (tokens.getCount() < 3 || !kind || !extra) {
        return false;
    }
    _aliases.push_back({tokens.getToken(1), tokens.getToken(2), *kind, *extra});
    return true;
}

} // namespace gprj
