#include "fs/MacroList.h"

#include <algorithm>
#include <cstring>

namespace fs {

bool MacroList::Define(char const* name, char const* value, int argCount) {
    if (!name || std::strlen(name) >= nameCapacity) {
        return false;
    }
    char const* const text = value ? value : "";
    auto const macro = std::ranges::find(_macros, std::string_view(name), &Macro::name);
    if (macro == _macros.end()) {
        _macros.push_back({name, text, argCount});
    } else {
        macro->value = text;
        macro->argCount = argCount;
    }
    return true;
}

bool MacroList::Undefine(std::string_view name) {
    return std::erase_if(_macros, [=](Macro const& macro) { return macro.name == name; }) != 0;
}

char const* MacroList::Find(std::string_view name, int* argCount) const {
    auto const macro = std::ranges::find(_macros, name, &Macro::name);
    if (macro == _macros.end()) {
        return nullptr;
    }
    if (argCount) {
        *argCount = macro->argCount;
    }
    return macro->value.c_str();
}

char const* MacroList::Get(int index, int* argCount, char const** value) const {
    if (index < 0 || index >= std::ssize(_macros)) {
        return nullptr;
    }
    Macro const& macro = _macros[index];
    *argCount = macro.argCount;
    *value = macro.value.c_str();
    return macro.name.c_str();
}

} // namespace fs
