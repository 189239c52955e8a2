/*
 * Stores macros in a list, which keeps their order, and finds them by name through a hash map. The
 * map's keys are views of the names inside the list's elements; these do not move, so adding or
 * removing other macros leaves keys and iterators valid.
 */
#include "fs/MacroList.h"

#include <cstring>

namespace fs {

bool MacroList::Define(char const* name, char const* value, int argCount) {
    if (!name || std::strlen(name) >= nameCapacity) {
        return false;
    }
    auto macro = _byName.find(name);
    if (macro == _byName.end()) {
        auto const added = _macros.insert(_macros.end(), {name});
        // The key is taken from the stored name, since the caller's `name` may not live on.
        macro = _byName.emplace(added->name, added).first;
    }
    // A redefined macro keeps its place in the order.
    macro->second->value = value ? value : "";
    macro->second->argCount = argCount;
    return true;
}

bool MacroList::Undefine(std::string_view name) {
    auto const macro = _byName.find(name);
    if (macro == _byName.end()) {
        return false;
    }
    auto const removed = macro->second;
    // The key goes first, while the name that it views still exists.
    _byName.erase(macro);
    _macros.erase(removed);
    return true;
}

void MacroList::Clear() {
    _byName.clear();
    _macros.clear();
}

char const* MacroList::Find(std::string_view name, int* argCount) const {
    auto const macro = _byName.find(name);
    if (macro == _byName.end()) {
        return nullptr;
    }
    if (argCount) {
        *argCount = macro->second->argCount;
    }
    return macro->second->value.c_str();
}

char const* MacroList::Get(int index, int* argCount, char const** value) const {
    if (index < 0 || index >= std::ssize(_macros)) {
        return nullptr;
    }
    Macro const& macro = *std::next(_macros.begin(), index);
    *argCount = macro.argCount;
    *value = macro.value.c_str();
    return macro.name.c_str();
}

} // namespace fs
