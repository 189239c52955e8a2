/*
 * Replaces the process's command line and puts the former one back at the end of the scope, so
 * nested objects must end in reverse order.
 */
#pragma once

#include "crt/CommandLine.h"

#include <string>

namespace support {

/// Gives the process these arguments for a scope.
class ScopedArguments {
public:
    explicit ScopedArguments(std::string const& arguments) : _previous(crt::getCommandLine()) {
        // "program" fills the place of the program's name, so that the first argument isn't taken
        // for it.
        crt::detail::setCommandLine(("program " + arguments).c_str());
    }
    ScopedArguments(ScopedArguments const&) = delete;
    ScopedArguments& operator=(ScopedArguments const&) = delete;
    ~ScopedArguments() { crt::detail::setCommandLine(_previous.c_str()); }

private:
    std::string _previous;
};

} // namespace support
