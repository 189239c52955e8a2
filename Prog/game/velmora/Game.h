#pragma once

#include "game/gm/Application.h"

namespace gm {

/// The application object of the program: it brings every module up in order, and takes them down in reverse.
class Game final : public Application {
public:
    /// True when the kernel and all steps have started. `term` is due either way.
    bool init(char const* commandLine) override;
    void term() override;

    /// Ends the process at once, for a fatal error or at a script's wish.
    void exit(int status) override;

    /// Whether scripts and frames can run, which a failure of the kernel alone doesn't prevent.
    bool hasStartedAllSteps() const { return _hasStartedAllSteps; }

private:
    void addGameComponents(crt::ext::InitTermController& steps) override;
    void addSystemClasses(crt::ext::InitTermController& steps) override;

    crt::ext::InitTermController _steps;
    bool _hasStartedAllSteps = false;
};

} // namespace gm
