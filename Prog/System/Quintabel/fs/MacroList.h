#pragma once

#include <list>
#include <string>
#include <string_view>
#include <unordered_map>

namespace fs {

/// A preprocessor's macros, in the order of their definition. Names are case-sensitive.
/// What the look-ups answer stays valid until the list changes.
class MacroList {
public:
    /// With the terminator.
    static constexpr size_t nameCapacity = 64;
    /// The argument count of a macro without a parameter list.
    static constexpr int objectLike = -1;
    /// In a value, this byte and the one after it stand for the argument of that number, counted from 1.
    static constexpr char argumentMark = '\x01';

    MacroList() = default;
    MacroList(MacroList const&) = delete;
    MacroList& operator=(MacroList const&) = delete;

    /// Adds or replaces a macro; `value` may be null. False for a missing or over-long name.
    bool Define(char const* name, char const* value, int argCount = objectLike);
    bool Undefine(std::string_view name);
    void Clear();

    bool IsDefined(std::string_view name) const { return Find(name, nullptr) != nullptr; }
    /// The value, which may be empty; null when there is no such macro. `argCount` may be null.
    char const* Find(std::string_view name, int* argCount) const;
    /// The name of the macro at `index`; null past the last.
    char const* Get(int index, int* argCount, char const** value) const;

private:
    struct Macro {
        std::string name;
        std::string value = {};
        int argCount = objectLike;
    };

    std::list<Macro> _macros;
    /// The keys lie in the macros.
    std::unordered_map<std::string_view, std::list<Macro>::iterator> _byName;
};

} // namespace fs
