#pragma once

#include "ovs/TokenList.h"

#include <optional>
#include <string>

namespace ovs {

/// What the core knows about the running program, and how that program fails hard. A program has one
/// application object, which the main thread owns.
class APPLICATION_BASE {
public:
    APPLICATION_BASE();
    APPLICATION_BASE(APPLICATION_BASE const&) = delete;
    APPLICATION_BASE& operator=(APPLICATION_BASE const&) = delete;
    virtual ~APPLICATION_BASE();

    /// Starts the settings store, splits the command line and asks for the data directory. Only the first
    /// call before a `termKernel` does anything.
    void initKernel(char const* commandLine);
    void termKernel();
    bool isInitialized() const { return _initialized; }

    /// Empty outside `initKernel` and `termKernel`.
    TOKEN_LIST const& getCommandLine() const { return _commandLine; }

    /// Where the legacy file layer resolves relative names; it has no trailing separator, and may be null.
    char const* getDataDirectory() const { return _dataDirectory ? _dataDirectory->c_str() : nullptr; }

    char const* getCompanyName() const { return _companyName; }

    /// Ends the kernel's own run loop.
    void setQuitRequested(bool requested) { _quitRequested = requested; }
    bool isQuitRequested() const { return _quitRequested; }

    /// Answers whether the program must stop.
    virtual bool reportAssertion(char const* file, int line, char const* condition, char const* message);
    virtual void printFatalError(char const* text);
    /// The base aborts, whatever the status.
    virtual void exit(int status);

protected:
    virtual void onCommandLine(char const* commandLine) = 0;
    virtual std::optional<std::string> findDataDirectory(char const* commandLine) = 0;

    /// The text must outlive the application.
    void setCompanyName(char const* name) { _companyName = name; }

private:
    void initCommandLine(char const* commandLine);

    bool _initialized = false;
    bool _quitRequested = false;
    char const* _companyName = "ORVEL Studio";
    TOKEN_LIST _commandLine;
    std::optional<std::string> _dataDirectory;
};

/// The usual behaviour: assertions are reported and survived, and a fatal error exits with its status.
class APPLICATION : public APPLICATION_BASE {
public:
    APPLICATION();
    ~APPLICATION() override;

    bool reportAssertion(char const* file, int line, char const* condition, char const* message) override;
    void printFatalError(char const* text) override;
    void exit(int status) override;

protected:
    void onCommandLine(char const*) override {}
    std::optional<std::string> findDataDirectory(char const*) override { return std::nullopt; }
};

/// The application object; null while there is none.
extern APPLICATION_BASE* AppBase;
extern APPLICATION* App;

} // namespace ovs
