#include "ovs/Application.h"

#include "crt/Output.h"
#include "ovs/Fatal.h"
#include "ovs/Path.h"
#include "ovs/Settings.h"

#include <cstdio>
#include <cstdlib>

namespace ovs {
namespace {

void printPlainFatalError(char const* text) {
    std::printf("Fatal error: %s\n", text);
    std::fflush(stdout);
}

} // namespace

APPLICATION_BASE* AppBase = nullptr;
APPLICATION* App = nullptr;

APPLICATION_BASE::APPLICATION_BASE() {
    AppBase = this;
}

APPLICATION_BASE::~APPLICATION_BASE() {
    AppBase = nullptr;
}

void APPLICATION_BASE::initKernel(char const* commandLine) {
    if (_initialized) {
        return;
    }
    initCommandLine(commandLine);
    onCommandLine(commandLine);
    _dataDirectory = findDataDirectory(commandLine);
    if (_dataDirectory && !_dataDirectory->empty() && ovsPathIsSeparator(_dataDirectory->back())) {
        _dataDirectory->pop_back();
    }
}

void APPLICATION_BASE::initCommandLine(char const* commandLine) {
    _initialized = true;
    ovss::Component::componentInit();
    _commandLine.parse(commandLine, ' ', '"');
}

void APPLICATION_BASE::termKernel() {
    if (!_initialized) {
        return;
    }
    _dataDirectory.reset();
    _commandLine.clear();
    ovss::Component::componentTerm();
    _initialized = false;
}

bool APPLICATION_BASE::reportAssertion(char const*, int, char const*, char const*) {
    return true;
}

void APPLICATION_BASE::printFatalError(char const* text) {
    printPlainFatalError(text);
}

void APPLICATION_BASE::exit(int) {
    std::abort();
}

APPLICATION::APPLICATION() {
    App = this;
}

APPLICATION::~APPLICATION() {
    App = nullptr;
}

bool APPLICATION::reportAssertion(char const* file, int line, char const* condition, char const* message) {
    crt::detail::reportAssertion(file, line, condition, message);
    return false;
}

void APPLICATION::printFatalError(char const* text) {
    std::printf("************** Fatal Error:\n%s\n**************\n", text);
    std::fflush(stdout);
}

void APPLICATION::exit(int status) {
    std::exit(status);
}

void fatalError(char const* text, int status) {
    if (AppBase) {
        AppBase->printFatalError(text);
        AppBase->exit(status);
    } else {
        printPlainFatalError(text);
    }
    std::abort();
}

void assertionFailed(char const* file, int line, char const* condition, char const* message) {
    if (!AppBase || AppBase->reportAssertion(file, line, condition, message)) {
        crt::detail::reportAssertion(file, line, condition, message);
        std::abort();
    }
}

} // namespace ovs
