/*
 * Gives Lua typed access to the ovss settings. Readers look an option up by key, check its type
 * and fall back to null or -1; writers create a missing option first and then write it.
 * OptionHelper works on an option handle and ConfigHelper on a key, both through the same getters.
 * A few library calls are bound as globals too.
 */
#include "lua/bind/Namespace.h"
#include "ovs/Settings.h"

#include <optional>
#include <string>

using namespace lua::bind;

namespace {

// Classes that only group functions, and the section type, of which scripts can get no handle.
struct OptionHelper;
struct ConfigHelper;
struct OvssLuaHelper;
struct Section;

constexpr char const* localSection = nullptr;
// Both number readers return this, so a stored -1 looks like a missing option; isInt and isFloat
// tell the two apart.
constexpr int absentNumber = -1;
// Used for new string options and for the buffer in readString, so that the two agree.
constexpr uint16_t stringLength = 256;

template <ovssType type>
bool hasType(ovssOPTION const* option) {
    return option && option->type == type;
}

char const* getStringValue(ovssOPTION const* option) {
    // An option with no bytes gives null too, not an empty string.
    return hasType<OVSS_TYPE_STRING>(option) && !option->bytes.empty() ? option->bytes.data() : nullptr;
}

int getIntValue(ovssOPTION const* option) {
    return hasType<OVSS_TYPE_INT>(option) ? option->intValue : absentNumber;
}

float getFloatValue(ovssOPTION const* option) {
    return hasType<OVSS_TYPE_FLOAT>(option) ? option->floatValue : absentNumber;
}

ovssOPTION* getOption(char const* key) {
    // The false asks for a lookup that does not create the option, which lets the writers test
    // whether a key exists.
    return _ovssFindOption(key, false);
}

template <auto getValue>
auto getOptionValue(char const* key) {
    return getValue(getOption(key));
}

// The writers create only what is missing, so that a write never changes an option's type.

void writeStringOption(char const* key, char const* value) {
    // This writer is registered with NilAllowed, so a nil key can arrive here; the int and float
    // writers are registered without it.
    if (!key) {
        return;
    }
    if (!getOption(key)) {
        ovssCreateKeyString(localSection, key, stringLength);
    }
    ovssWriteString(localSection, key, value);
}

void writeIntOption(char const* key, int value) {
    // An option that exists under this key skips the creation, whatever its type.
    if (!getOption(key)) {
        ovssCreateKeyInt(localSection, key);
    }
    ovssWriteInt(localSection, key, value);
}

void writeFloatOption(char const* key, float value) {
    if (!getOption(key)) {
        ovssCreateKeyFloat(localSection, key);
    }
    ovssWriteFloat(localSection, key, value);
}

std::optional<std::string> readString(char const* key) {
    char text[stringLength] = {};
    // The text is copied into a string before the local array goes away. A failed read gives
    // nothing, which differs from an empty string.
    return ovssReadString(localSection, key, text, sizeof text) ? std::optional<std::string>(text)
                                                                : std::nullopt;
}

ovssOPTION* findOption(Section*, char const* key, int create) {
    // The section is ignored. Unlike getOption, this lookup can ask for a missing option to be
    // created, with any nonzero number.
    return _ovssFindOption(key, create != 0);
}

} // namespace

void registerOvssBindings(lua_State* state) {
    Namespace globals(state);
    // Registered without members, so that scripts can only carry the handle from a lookup to
    // OptionHelper.
    globals.beginClass<ovssOPTION>("ovssOPTION");
    globals.beginClass<OvssLuaHelper>("OvssLuaHelper").function<&readString>("readString");
    globals.function<&findOption, NilAllowed>("_ovssFindOption")
        .function<&ovssCreateKeyString, NilAllowed>("ovssCreateKeyString")
        .function<&ovssWriteString, NilAllowed>("ovssWriteString");

    Namespace space(state, "ovss");
    space.beginClass<OptionHelper>("OptionHelper")
        .function<&hasType<OVSS_TYPE_STRING>, NilAllowed>("isString")
        .function<&getStringValue, NilAllowed>("getStringValue")
        .function<&hasType<OVSS_TYPE_INT>, NilAllowed>("isInt")
        .function<&getIntValue, NilAllowed>("getIntValue")
        .function<&hasType<OVSS_TYPE_FLOAT>, NilAllowed>("isFloat")
        .function<&getFloatValue, NilAllowed>("getFloatValue");

    space.beginClass<ConfigHelper>("ConfigHelper")
        .function<&getOption>("getOption")
        .function<&writeStringOption, NilAllowed>("writeStringOption")
        .function<&getOptionValue<&getStringValue>>("getOptionStringValue")
        .function<&writeIntOption>("writeIntOption")
        .function<&getOptionValue<&getIntValue>, NilAllowed>("getOptionIntValue")
        .function<&writeFloatOption>("writeFloatOption")
        .function<&getOptionValue<&getFloatValue>, NilAllowed>("getOptionFloatValue");
}
