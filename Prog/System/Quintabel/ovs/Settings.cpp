/*
 * Keeps typed options and tells their callbacks about reads and writes. Names are looked up in
 * `_ovssFindOption`; the create functions then fix the type, and reads and writes go through
 * `requireOption`, which reports a missing option or a wrong type. Defaults and writes end in the
 * `store` overloads, which set the value and then notify. The `written` flag decides between the
 * two: after the first write, defaults no longer change the value.
 */
#include "ovs/Settings.h"

#include "ovs/Log.h"
#include "str/CString.h"

#include <cstring>
#include <utility>

namespace {

void logFailedAccess(char const* section, char const* name) {
    OVS_LOG_WARNING(ovs::coreLogChannel)
        << "ovssRead***() error in access to (" << (section ? section : "NULL") << ", "
        << (name ? name : "NULL") << ")";
}

ovssOPTION* findOption(char const* section, char const* name, bool create = false) {
    // A section name other than null finds nothing and creates nothing.
    return section ? nullptr : _ovssFindOption(name, create);
}

/// Reports the access when there is no such option of that type.
ovssOPTION* requireOption(char const* section, char const* name, ovssType type) {
    ovssOPTION* option = findOption(section, name);
    if (option && option->type == type) {
        return option;
    }
    // A null handler turns the reports off. It gets the caller's arguments as they are, so either
    // may be null.
    if (_ovssErrorCB) {
        _ovssErrorCB(section, name);
    }
    return nullptr;
}

// An option that already has the type keeps its value. On a change the values are cleared, but
// `written`, the remembered default and the callback stay.
ovssOPTION* setType(ovssOPTION* option, ovssType type) {
    if (option && option->type != type) {
        option->type = type;
        option->intValue = 0;
        option->floatValue = 0;
        option->bytes = std::vector<char>();
    }
    return option;
}

// False without a callback. Only the readers use the answer; after a change it is ignored.
bool notify(ovssOPTION& option, ovssEvent event, void* value) {
    return option.callback && option.callback(&option, event, value) != 0;
}

void store(ovssOPTION& option, int value) {
    option.intValue = value;
    // The integer travels in the pointer itself, so the callback must convert it back and not
    // dereference it.
    notify(option, OVSS_VALUE_CHANGED, reinterpret_cast<void*>(static_cast<intptr_t>(value)));
}

void store(ovssOPTION& option, float value) {
    option.floatValue = value;
    notify(option, OVSS_VALUE_CHANGED, &option.floatValue);
}

void store(ovssOPTION& option, char const* bytes, size_t size) {
    // Built aside, because `bytes` may lie in the old value.
    option.bytes = std::vector<char>(bytes, bytes + size);
    // Notifies only once the new bytes are in place, because the callback gets their address. It
    // holds until the next value is stored.
    notify(option, OVSS_VALUE_CHANGED, option.bytes.data());
}

void store(ovssOPTION& option, char const* text) {
    // The terminator is stored too, so "on" takes three bytes. A null text leaves no bytes at all.
    store(option, text, text ? std::strlen(text) + 1 : 0);
}

template <class Value>
bool setDefault(ovssOPTION* option, ovssType type, Value value) {
    if (option && option->type == type && !option->written) {
        store(*option, value);
    }
    // True even when the default was not taken, because of another type or an earlier write.
    return option != nullptr;
}

template <class Value>
void write(char const* section, char const* name, ovssType type, Value value) {
    if (ovssOPTION* option = requireOption(section, name, type)) {
        // Set before storing, so that a callback run by `store` already finds the option written
        // and can't replace the value with a default.
        option->written = true;
        store(*option, value);
    }
}

} // namespace

ovssErrorCallback _ovssErrorCB = logFailedAccess;

ovssOPTION* _ovssFindOption(char const* name, bool create) {
    ovss::Component* store = ovss::Component::instance();
    if (!store || !name) {
        return nullptr;
    }
    char storedName[ovssOPTION::maxNameLength + 1];
    // The name is cut just as it is in the option, so an overlong name finds the option that it
    // created.
    str::copy(storedName, name);
    auto const found = store->optionsByName.find(storedName);
    if (found != store->optionsByName.end() || !create) {
        return found != store->optionsByName.end() ? found->second : nullptr;
    }
    // Each option is allocated on its own, so its address, and the name that serves as map key,
    // stay put when the vector grows.
    ovssOPTION* option = store->options.emplace_back(std::make_unique<ovssOPTION>()).get();
    str::copy(option->name, name);
    // The name must be filled in before this and never change afterwards, since the map orders by
    // its characters.
    store->optionsByName.emplace(option->name, option);
    return option;
}

ovssOPTION* ovssCreateKeyInt(char const* section, char const* name) {
    return setType(findOption(section, name, true), OVSS_TYPE_INT);
}

ovssOPTION* ovssCreateKeyFloat(char const* section, char const* name) {
    return setType(findOption(section, name, true), OVSS_TYPE_FLOAT);
}

ovssOPTION* ovssCreateKeyString(char const* section, char const* name, uint16_t userWord) {
    ovssOPTION* option = findOption(section, name, true);
    if (!option) {
        return nullptr;
    }
    // Updated on every call, even for an option that has been written.
    option->userWord = userWord;
    // A written option comes back with whatever type it has, so the caller can't count on a
    // string.
    return option->written ? option : setType(option, OVSS_TYPE_STRING);
}

bool ovssSetDefault(ovssOPTION* option, int value) {
    if (option && option->type == OVSS_TYPE_INT) {
        // Remembered even when the option has been written and its value stays.
        option->intDefault = value;
        option->hasDefault = true;
    }
    return setDefault(option, OVSS_TYPE_INT, value);
}

bool ovssSetDefault(ovssOPTION* option, double value) {
    return setDefault(option, OVSS_TYPE_FLOAT, static_cast<float>(value));
}

bool ovssSetDefault(ovssOPTION* option, char const* text) {
    return setDefault(option, OVSS_TYPE_STRING, text);
}

bool ovssSetDefault(ovssOPTION* option, size_t size, void const* data) {
    if (!option) {
        return false;
    }
    // The fixed types take only their exact size: eight bytes for a six-byte option store nothing,
    // yet the answer is still true.
    bool const fits = option->type == OVSS_TYPE_BUFFER || (option->type == OVSS_TYPE_BYTES6 && size == 6) ||
                      (option->type == OVSS_TYPE_BYTES12 && size == 12);
    if (fits && !option->written) {
        store(*option, static_cast<char const*>(data), size);
    }
    return true;
}

ovssOPTION* ovssGetKey(char const* section, int index, int* type) {
    ovss::Component* store = ovss::Component::instance();
    if (section || !store || index < 0 || std::cmp_greater_equal(index, store->options.size())) {
        return nullptr;
    }
    // Counts from the back: of three options, index 0 is the third and index 2 the first. An
    // option created during the enumeration shifts the others up by one.
    ovssOPTION* option = store->options.rbegin()[index].get();
    if (type) {
        *type = option->type;
    }
    return option;
}

bool ovssReadInt(char const* section, char const* name, int* value) {
    // Callers probe for optional integers, so a missing one goes unreported.
    ovssOPTION* option = findOption(section, name) ? requireOption(section, name, OVSS_TYPE_INT) : nullptr;
    // The callback may supply the value straight into the caller's variable; otherwise the stored
    // one is copied. `value` must not be null.
    if (option && !notify(*option, OVSS_VALUE_WANTED, value)) {
        *value = option->intValue;
    }
    return option != nullptr;
}

bool ovssReadFloat(char const* section, char const* name, float* value) {
    ovssOPTION* option = requireOption(section, name, OVSS_TYPE_FLOAT);
    if (option && !notify(*option, OVSS_VALUE_WANTED, value)) {
        *value = option->floatValue;
    }
    return option != nullptr;
}

bool ovssReadString(char const* section, char const* name, char* buffer, int size) {
    ovssOPTION* option = requireOption(section, name, OVSS_TYPE_STRING);
    // The lookup comes first, so a missing option is reported even when the size is 0.
    if (!option || size <= 0) {
        return false;
    }
    if (!notify(*option, OVSS_VALUE_WANTED, buffer)) {
        // An option without bytes reads as an empty string.
        str::copyTo(buffer, buffer + size, option->bytes.empty() ? "" : option->bytes.data());
    }
    return true;
}

void ovssWriteInt(char const* section, char const* name, int value) {
    write(section, name, OVSS_TYPE_INT, value);
}

void ovssWriteFloat(char const* section, char const* name, float value) {
    write(section, name, OVSS_TYPE_FLOAT, value);
}

void ovssWriteString(char const* section, char const* name, char const* text) {
    // A null text is a valid value: it empties the option and still counts as a write.
    write(section, name, OVSS_TYPE_STRING, text);
}
