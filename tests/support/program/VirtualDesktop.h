#pragma once

#include "tests/support/program/Program.h"

namespace support {

/// An X server of its own (Xvfb), without a window manager or sound devices, for trying a program in a real
/// window.
class VirtualDesktop {
public:
    VirtualDesktop(int width, int height);
    ~VirtualDesktop();

    /// Has the program's next run open a window here.
    void host(Program& program) const;

    /// Waits for the window with this title, gives it the keyboard and answers where it lies.
    Picture::Area focusWindow(std::string const& title);
    /// Runs xdotool with these blank-separated arguments, in which WINDOW stands for the focused window's id.
    /// Answers what it prints.
    std::string xdotool(std::string const& arguments);
    /// As when the user logs out.
    void shutDown();
    /// Does to the focused window what its close button would.
    void closeWindow();
    /// What the whole desktop shows.
    Picture picture() const;

private:
    TempFolder _folder;
    Process _server;
    std::string _display;
    std::string _window;
};

} // namespace support
