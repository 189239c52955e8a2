#pragma once

#include "crt/ext/InitTerm.h"
#include "ovs/Application.h"

namespace gprj {

/// An application that scripts can freeze.
class APPLICATION_BASE : public ovs::APPLICATION {
public:
    APPLICATION_BASE();
    ~APPLICATION_BASE() override;

    /// The calls nest: the game is idle until each `SetIdle` has had its `ClearIdle`.
    void SetIdle() { ++_idleCount; }
    void ClearIdle();
    bool IsIdle() const { return _idleCount > 0; }

    /// Ends `APPLICATION::run`. The game, whose frames the shell drives, doesn't look at it.
    void setShutdown() { setQuitRequested(true); }

private:
    int _idleCount = 0;
};

/// The engine's kernel: handler collections, the log file, the file system, configuration, command scripts
/// and languages. A program adds what lies above the kernel through the three virtual steps. Main thread
/// only.
///
/// Options: "-dev" (developer mode, which also runs "/debug.gm"), "-ini <script>" (in place of "/config.gm"),
/// "-lang <folder>" and, in developer mode, "-map <name>".
class APPLICATION : public APPLICATION_BASE {
public:
    APPLICATION();
    ~APPLICATION() override;

    /// A failure is logged and skips the remaining scripts, but leaves a kernel that can run frames.
    /// `term` is due either way.
    virtual bool init(char const* commandLine);
    virtual void term();

    /// The kernel's part of a frame.
    void updateFrame(float elapsed);

    /// The loop of a program without the shell: runs frames until `setShutdown`.
    void run();

protected:
    /// Mounts the program's files; the mount table exists and is empty.
    virtual bool setupFileSystem() { return true; }

    /// Steps that start before the command scripts, whose commands they may serve.
    virtual void addGameComponents(crt::ext::InitTermController&) {}

    /// Steps that start once the settings are read and the language is selected, or once that has failed.
    virtual void addSystemClasses(crt::ext::InitTermController&) {}

    /// Empty for no log file.
    virtual std::string logFilePath() const { return {}; }

private:
    struct Services;

    bool _configure();
    bool _runStartupScripts();

    std::unique_ptr<Services> _services;
    crt::ext::InitTermController _gameComponents;
    crt::ext::InitTermController _systemClasses;
};

/// The application object; null while there is none.
extern APPLICATION_BASE* AppBase;
extern APPLICATION* App;

} // namespace gprj
