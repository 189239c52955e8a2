#include "tests/support/memory/OwnCode.h"

#include <algorithm>
#include <dlfcn.h>
#include <execinfo.h>
#include <link.h>
#include <string_view>

namespace support {
namespace {

enum class Module { Program, StandardLibrary, Runtime, OtherLibrary };

link_map const* linkMapOf(void const* address) {
    dl_find_object found;
    return _dl_find_object(const_cast<void*>(address), &found) == 0 ? found.dlfo_link_map : nullptr;
}

Module moduleOf(void const* address) {
    link_map const* const map = linkMapOf(address);
    if (!map) {
        return Module::OtherLibrary; // such as a shader compiled at run time
    }
    std::string_view const path = map->l_name;
    auto const isNamed = [&](std::string_view name) { return path.find(name) != path.npos; };
    if (path.empty()) {
        return Module::Program;
    }
    if (isNamed("/libstdc++.")) {
        return Module::StandardLibrary;
    }
    bool const isRuntime = isNamed("/libc.") || isNamed("/libasan.") || isNamed("/libtsan.");
    return isRuntime ? Module::Runtime : Module::OtherLibrary;
}

/// The program exports `operator new` and its copies of templates such as std::string, and libraries call
/// those.
bool isSharedWithLibraries(void const* address) {
    Dl_info info;
    if (!dladdr(address, &info) || !info.dli_sname) {
        return false;
    }
    std::string_view const symbol = info.dli_sname;
    auto const prefixes = {"_Zn", "_ZSt", "_ZNS", "_ZNKS", "_ZN6google8protobuf", "_ZNK6google8protobuf"};
    return std::ranges::any_of(prefixes, [&](char const* prefix) { return symbol.starts_with(prefix); });
}

} // namespace

bool isCalledByOwnCode(void const* codeAddr) {
    if (moduleOf(codeAddr) == Module::OtherLibrary) {
        return false;
    }
    // What the nearest library on the stack called tells a request of its own from one of our callbacks.
    constexpr int searchDepth = 32;
    void* stack[searchDepth];
    void** const end = stack + backtrace(stack, searchDepth);
    void** const library = std::ranges::find(stack, end, Module::OtherLibrary, moduleOf);
    if (library == stack || library == std::end(stack)) {
        return true;
    }
    // On ARM the walk ends just short of a library without unwind tables, so its last frame is judged too.
    void** callee = library - 1;
    while (callee != stack && moduleOf(*callee) == Module::StandardLibrary) {
        --callee;
    }
    return !isSharedWithLibraries(*callee);
}

uintptr_t offsetInProgram(void const* codeAddr) {
    link_map const* const map = linkMapOf(codeAddr);
    return reinterpret_cast<uintptr_t>(codeAddr) - (map ? map->l_addr : 0);
}

} // namespace support
