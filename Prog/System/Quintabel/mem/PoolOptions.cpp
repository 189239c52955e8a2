/*
 * Reads the command line for switches that concern a pool of a given name. checkPoolOptions tells
 * which wrappers are wanted, and applyMemBreak passes breakpoints on to a debug pool. The wrapper
 * switches match by the start of the name, the break option by the whole destination.
 */
#include "mem/PoolOptions.h"

#include "crt/CommandLine.h"
#include "crt/Output.h"
#include "mem/pools/DebugPool.h"

#include <cstdlib>
#include <cstring>
#include <string_view>

namespace mem::detail {
namespace {

using std::string_view;

constexpr string_view breakOption = "-membreak";

bool selects(string_view argument, string_view option, string_view name) {
    // What follows the option need only begin the name: "-memdebugsys" selects "sys-ovsdefault",
    // and a bare "-memdebug" selects every pool. The first test also keeps substr within range.
    return argument.starts_with(option) && name.starts_with(argument.substr(option.size()));
}

/// The number after the first `key` in `terms`; 0 when there is none.
uintptr_t termValue(char const* terms, char const* key) {
    char const* const found = std::strstr(terms, key);
    // Base 0 accepts hexadecimal, so "size=0x40" gives 64. Parsing stops at the first character
    // that is no digit, such as the closing bracket.
    return found ? std::strtoul(found + std::strlen(key), nullptr, 0) : 0;
}

/// The terms of the break option at `index`, or null when it is malformed or meant for another pool.
char const* breakTermsFor(string_view name, int index) {
    // The caller has already checked that the argument starts with the option.
    string_view const text = crt::getCommandLineArg(index) + breakOption.size();
    if (!text.starts_with('(')) {
        crt::detail::output("missing '(' in argument %d\n", index);
        return nullptr;
    }
    if (!text.ends_with(')')) {
        crt::detail::output("missing ')' in argument %d\n", index);
        return nullptr;
    }
    size_t const separator = text.find(';');
    if (separator == string_view::npos) {
        crt::detail::output("destination not closed by ';' in argument %d\n", index);
        return nullptr;
    }
    // In "-membreak(sys-ovsdefault;size=64)" the separator is at 15, so the 14 characters from 1
    // on are the destination and the terms are "size=64)".
    string_view const destination = text.substr(1, separator - 1);
    // Pools store their names cut to this length, so both sides are cut before comparing.
    bool const matches = destination.substr(0, Pool::maxNameLength) == name.substr(0, Pool::maxNameLength);
    return matches ? text.data() + separator + 1 : nullptr;
}

} // namespace

PoolOptions checkPoolOptions(char const* name) {
    PoolOptions options;
    for (unsigned index = 0; index < crt::getCommandLineArgCount(); ++index) {
        string_view const argument = crt::getCommandLineArg(index);
        options.debug |= selects(argument, "-memdebug", name) || selects(argument, "-md", name);
        options.monitor |= selects(argument, "-memmonitor", name) || selects(argument, "-mm", name);
    }
    return options;
}

void applyMemBreak(char const* name, pools::DebugPool& debugPool) {
    for (unsigned index = 0; index < crt::getCommandLineArgCount(); ++index) {
        if (!string_view(crt::getCommandLineArg(index)).starts_with(breakOption)) {
            continue;
        }
        char const* const terms = breakTermsFor(name, static_cast<int>(index));
        if (!terms) {
            continue;
        }
        // Each term is looked up in the whole text, so they may come in any order. A value of 0
        // counts as absent and sets nothing.
        if (uintptr_t const address = termValue(terms, "address=")) {
            debugPool.setBreakAddress(address);
        }
        if (size_t const size = termValue(terms, "size=")) {
            debugPool.setBreakSize(size);
        }
        if (auto const number = static_cast<uint32_t>(termValue(terms, "number="))) {
            debugPool.setBreakNumber(number);
        }
    }
}

} // namespace mem::detail
