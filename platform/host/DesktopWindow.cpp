#include "platform/host/DesktopWindow.h"

#include "platform/base/Log.h"
#include "platform/graphics/Painter.h"
#include "platform/host/DisplayLoss.h"
#include "platform/host/Environment.h"
#include "platform/host/InputQueue.h"
#include "platform/host/Screen.h"
#include "platform/host/ScreenSaver.h"

#include <SDL.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <unistd.h>

namespace platform {
namespace {

// What the other threads send to the window's.
constexpr Uint32 updateEvent = SDL_USEREVENT;
constexpr Uint32 closeEvent = SDL_USEREVENT + 1;

/// SDL falls back on drivers that show nothing, which is only right when the user asked for one.
bool isDisplayReal() {
    std::string_view const driver = SDL_GetCurrentVideoDriver();
    return SDL_getenv("SDL_VIDEODRIVER") || (driver != "offscreen" && driver != "dummy");
}

Dimension fitToDesktop(Dimension screen) {
    // Leaves room for the window's decorations.
    constexpr double usableShare = 0.9;
    SDL_Rect desktop;
    if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) {
        return screen;
    }
    double const scale =
        std::min({1.0, usableShare * desktop.w / screen.width, usableShare * desktop.h / screen.height});
    return {std::max(1, static_cast<int>(screen.width * scale)),
            std::max(1, static_cast<int>(screen.height * scale))};
}

void markPlantedFingers(Bitmap& picture, std::span<DesktopInput::PlantedFinger const> fingers) {
    constexpr Color mark{255, 255, 255, 110};
    double const scale = environment::layoutScale();
    int const radius = static_cast<int>(DesktopInput::fingerRadius / scale);
    Painter painter(picture);
    for (auto const& finger : fingers) {
        Rectangle const centre{static_cast<int>(finger.position.x / scale),
                               static_cast<int>(finger.position.y / scale)};
        painter.fillEllipse(centre.Inflated(radius, radius), mark);
    }
}

} // namespace

std::unique_ptr<DesktopWindow> DesktopWindow::open() {
    std::unique_ptr<DesktopWindow> window(new DesktopWindow);
    std::promise<bool> opened;
    std::future<bool> isOpen = opened.get_future();
    window->_thread = std::thread(&DesktopWindow::_run, window.get(), std::move(opened));
    if (!isOpen.get()) {
        window->_thread.join();
        return nullptr;
    }
    Screen::instance().setObserver([self = window.get()] { self->_wake(); });
    return window;
}

DesktopWindow::~DesktopWindow() {
    if (_thread.joinable()) {
        Screen::instance().setObserver([] {});
        std::future<bool> hasEnded = _hasEnded.get_future();
        // A thread that never ends may hold SDL's locks.
        if (hasEnded.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
            SDL_Event close{};
            close.type = closeEvent;
            SDL_PushEvent(&close);
        }
        if (hasEnded.get()) {
            _thread.join();
        } else {
            _thread.detach();
        }
    }
}

void DesktopWindow::keepScreenOn(bool keepOn) {
    _keepsScreenOn = keepOn;
    _wake();
}

void DesktopWindow::_wake() {
    if (!_isLost && !_isOutdated.exchange(true)) {
        SDL_Event update{};
        update.type = updateEvent;
        SDL_PushEvent(&update);
    }
}

void DesktopWindow::_run(std::promise<bool> opened) {
    // As long as there is nothing to save.
    setDisplayLossHandler([](bool) { std::exit(EXIT_FAILURE); });
    bool const isOpen = _create();
    if (isOpen) {
        setDisplayLossHandler([this](bool isConnected) { _onDisplayLost(isConnected); });
    } else {
        log(logTag, "cannot open a window (%s); set OSP_HEADLESS=1 to run without one", SDL_GetError());
    }
    opened.set_value(isOpen);

    SDL_Event event;
    while (isOpen && SDL_WaitEvent(&event) && event.type != closeEvent) {
        _input.translate(event);
        if (event.type == updateEvent) {
            _isOutdated = false;
            _show();
        } else if (event.type == SDL_WINDOWEVENT || event.type == SDL_MOUSEBUTTONDOWN ||
                   event.type == SDL_KEYDOWN) {
            // The last two may have changed the planted fingers.
            _wake();
        }
    }
    // SDL would wait for ever for the end of a window that is gone already.
    if (!_isLost) {
        _destroy();
    }
    // SDL does this by itself only for threads that it has started.
    SDL_TLSCleanup();
    _hasEnded.set_value(true);
}

void DesktopWindow::_onDisplayLost(bool isConnected) {
    if (!_isLost.exchange(true)) {
        InputQueue::instance().push(event::Quit{});
    }
    if (isConnected) {
        // SDL can't be woken through a window that is gone, but it looks into its queue before it waits.
        SDL_Event close{};
        close.type = closeEvent;
        SDL_PeepEvents(&close, 1, SDL_ADDEVENT, closeEvent, closeEvent);
        return;
    }
    _hasEnded.set_value(false);
    while (true) {
        pause();
    }
}

bool DesktopWindow::_create() {
    // The launcher handles them, with a window and without.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        return false;
    }
    if (!isDisplayReal()) {
        SDL_SetError("there is no display");
        return false;
    }
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "x11") {
        // The picture is in memory already, and X11 takes it from there. So a window needs no GL of its own.
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    }
    Dimension const screen = environment::screenSize();
    Dimension const size = fitToDesktop(screen);
    _picture = Screen::createLayer();
    _window = SDL_CreateWindow(program_invocation_short_name, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               size.width, size.height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);
    _renderer = _window ? SDL_CreateRenderer(_window, -1, 0) : nullptr;
    // This also has SDL report the mouse in screen pixels.
    if (!_renderer || SDL_RenderSetLogicalSize(_renderer, screen.width, screen.height) != 0) {
        return false;
    }
    _texture = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING,
                                 screen.width, screen.height);
    // Only now: making the renderer may hide a shown window for a moment, which would count as the
    // background.
    SDL_ShowWindow(_window);
    return _texture != nullptr;
}

void DesktopWindow::_destroy() {
    if (_renderer) {
        SDL_DestroyRenderer(_renderer);
    }
    if (_window) {
        SDL_DestroyWindow(_window);
    }
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void DesktopWindow::_show() {
    bool const isVisible = !(SDL_GetWindowFlags(_window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
    holdScreenSaver(_window, _keepsScreenOn && isVisible);
    Screen::instance().compose(_picture);
    markPlantedFingers(_picture, _input.plantedFingers());
    int const bytesPerRow = _picture.GetSizeInPixels().width * static_cast<int>(sizeof(std::uint32_t));
    SDL_UpdateTexture(_texture, nullptr, _picture.Lock().data(), bytesPerRow);
    _picture.Unlock();
    SDL_RenderClear(_renderer);
    SDL_RenderCopy(_renderer, _texture, nullptr, nullptr);
    SDL_RenderPresent(_renderer);
}

} // namespace platform
