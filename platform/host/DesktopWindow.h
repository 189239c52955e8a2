#pragma once

#include "platform/graphics/Bitmap.h"
#include "platform/host/DesktopInput.h"

#include <atomic>
#include <future>
#include <thread>

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;

namespace platform {

/// Shows the screen in a window and queues the window's input. It has a thread of its own, so the window
/// stays alive while the UI thread is busy, as it is behind a loading screen or another thread's message box.
class DesktopWindow {
public:
    /// Null, and logged, when there is no display.
    static std::unique_ptr<DesktopWindow> open();
    ~DesktopWindow();

    void keepScreenOn(bool keepOn);

private:
    DesktopWindow() = default;

    void _wake();

    // The rest belongs to the window's thread.
    void _run(std::promise<bool> opened);
    void _onDisplayLost(bool isConnected);
    bool _create();
    void _destroy();
    void _show();

    std::thread _thread;
    /// Whether the thread has come to its end. False when it never will, since the display has gone away.
    std::promise<bool> _hasEnded;
    std::atomic<bool> _isOutdated = false;
    std::atomic<bool> _isLost = false;
    std::atomic<bool> _keepsScreenOn = false;

    SDL_Window* _window = nullptr;
    SDL_Renderer* _renderer = nullptr;
    SDL_Texture* _texture = nullptr;
    Tizen::Graphics::Bitmap _picture;
    DesktopInput _input;
};

} // namespace platform
