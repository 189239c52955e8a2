#pragma once

#include "platform/base/Result.h"
#include "platform/host/Deadline.h"

#include <atomic>
#include <memory>
#include <string>
#include <thread>

namespace platform {

class DesktopWindow;
struct InputEvent;

/// One run of an application: turns the event loop, hands out the input and repaints the screen.
/// `UiApp::Execute` opens, runs and closes it. Tests without an application can turn it with `runUntil`.
class Session {
public:
    static constexpr Clock::duration forever = std::chrono::years(100);

    static Session& instance();
    ~Session();

    /// Reads the event file and opens the window, on the thread that becomes the UI thread. Logs why it
    /// fails.
    result open();
    /// Brings the application to the foreground and serves it until its end is asked for.
    void run();
    void close();
    /// Whether the last `open` failed.
    bool hasFailed() const { return _hasFailed; }

    /// Turns the loop until `condition` holds (true), or the time is over or the end is asked for (false).
    bool runUntil(std::function<bool()> const& condition, Clock::duration timeout);

    /// Acts on one event of the window or the event file. UI thread only.
    void deliver(InputEvent const& event);
    void keepScreenOn(bool keepOn);

    // For any thread.
    void requestEnd();
    void saveScreenshot(std::string const& path);
    bool isEnding() const { return _isEnding; }
    bool isUiThread() const { return std::this_thread::get_id() == _uiThread.load(); }
    bool hasWindow() const { return _hasWindow; }

private:
    Session();
    bool _isInBackground() const;
    void _setForeground(bool isForeground);

    std::unique_ptr<DesktopWindow> _window;
    std::atomic<std::thread::id> _uiThread;
    std::atomic<bool> _hasWindow = false;
    std::atomic<bool> _isEnding = false;
    bool _isForeground = false;
    bool _hasFailed = false;
};

} // namespace platform
