#pragma once

#include "crt/Component.h"
#include "str/CString.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

// The settings store: typed, named options that command scripts, Lua and engine modules share. They live in
// memory while `ovss::Component` has users, and only the main thread touches them.
//
// Every function takes a section name. The store has only its local section, which is named by null.

enum ovssType : int {
    OVSS_TYPE_NONE,
    OVSS_TYPE_INT,
    OVSS_TYPE_STRING,
    OVSS_TYPE_BUFFER,
    OVSS_TYPE_FLOAT,
    OVSS_TYPE_BYTES6,
    OVSS_TYPE_BYTES12,
};

enum ovssEvent : int {
    OVSS_VALUE_CHANGED = 2, ///< the callback gets an integer itself, and the address of any other value
    OVSS_VALUE_WANTED = 3,  ///< the callback gets the reader's buffer, and answers non-zero if it filled it
};

struct ovssOPTION {
    static constexpr size_t maxNameLength = 31;
    using Callback = int (*)(ovssOPTION* option, int event, void* value);

    /// Compared without regard to case; longer names count by their beginning.
    char name[maxNameLength + 1] = {};
    ovssType type = OVSS_TYPE_NONE;

    int intValue = 0;
    float floatValue = 0;
    /// The value of the other types: a string with its terminator, or raw bytes. Empty when there is none.
    std::vector<char> bytes;

    int intDefault = 0;
    bool hasDefault = false;
    /// Until the first write, every default replaces the value.
    bool written = false;
    /// The longest text that the option's creator expects; the store doesn't enforce it.
    uint16_t userWord = 0;
    Callback callback = nullptr;
};

namespace ovss {

/// Owns the options; they vanish with its last user.
class Component final : public crt::Component<Component> {
public:
    static constexpr char const* componentName = "Component";

    /// In the order of creation.
    std::vector<std::unique_ptr<ovssOPTION>> options;

    struct NameOrder {
        bool operator()(char const* left, char const* right) const { return str::compareI(left, right) < 0; }
    };
    /// The keys lie in the options.
    std::map<char const*, ovssOPTION*, NameOrder> optionsByName;
};

} // namespace ovss

/// Told when a read or write finds no option of the right type; logs a warning by default.
using ovssErrorCallback = void (*)(char const* section, char const* name);
extern ovssErrorCallback _ovssErrorCB;

/// Looks in the local section. Null for a null name, and while the store doesn't run.
ovssOPTION* _ovssFindOption(char const* name, bool create);

/// Find or create the option and give it the type, which clears a value of another type. Only a string never
/// displaces a value that has been written.
ovssOPTION* ovssCreateKeyInt(char const* section, char const* name);
ovssOPTION* ovssCreateKeyFloat(char const* section, char const* name);
ovssOPTION* ovssCreateKeyString(char const* section, char const* name, uint16_t userWord = 0);

/// Set the value of an option of that type which has never been written. False only for a null option.
bool ovssSetDefault(ovssOPTION* option, int value);
bool ovssSetDefault(ovssOPTION* option, double value);
bool ovssSetDefault(ovssOPTION* option, char const* text);
/// For a buffer, or for a six- or twelve-byte value of just that size.
bool ovssSetDefault(ovssOPTION* option, size_t size, void const* data);

/// Enumerates the options, newest first; null past the end.
ovssOPTION* ovssGetKey(char const* section, int index, int* type = nullptr);

/// False when there is no such option of that type. Only for an integer is a missing option no error.
bool ovssReadInt(char const* section, char const* name, int* value);
bool ovssReadFloat(char const* section, char const* name, float* value);
/// Cuts the text to the buffer, and terminates it. False also for a buffer without room for the terminator.
bool ovssReadString(char const* section, char const* name, char* buffer, int size);

/// The option must exist with that type.
void ovssWriteInt(char const* section, char const* name, int value);
void ovssWriteFloat(char const* section, char const* name, float value);
void ovssWriteString(char const* section, char const* name, char const* text);
