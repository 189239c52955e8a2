#pragma once

#include "gprj/Application.h"

namespace gm {

/// The game's application object, as the game's modules and scripts see it. The program derives the class
/// that starts them all. UI thread only.
class Application : public gprj::APPLICATION {
public:
    Application();
    ~Application() override;

    /// The script that runs at the start and after each restart of the Lua state; null until it is set.
    char const* getStartupScript() const { return _startupScript ? _startupScript->c_str() : nullptr; }
    void setStartupScript(char const* name) { _startupScript = name; }

    /// A requested restart of the Lua state takes place at the beginning of the next update.
    bool isScriptRestartRequested() const { return _scriptRestartRequested; }
    void setScriptRestartRequested(bool requested) { _scriptRestartRequested = requested; }

    void term() override;

protected:
    /// Mounts the download cache over the data folder at "/".
    bool setupFileSystem() override;
    std::string logFilePath() const override;

private:
    std::optional<std::string> _startupScript;
    bool _scriptRestartRequested = false;
};

/// Null in a program without one, such as a module's tests.
Application* getApp();

} // namespace gm
