#include "platform/host/DisplayLoss.h"

#include <X11/Xlib.h>
#include <dlfcn.h>

namespace platform {
namespace {

thread_local std::function<void()> handlerOfThread;

int onDisplayLost(Display*) {
    if (handlerOfThread) {
        handlerOfThread();
    }
    return 0;
}

/// In place of ending the process.
void carryOn(Display*, void*) {}

} // namespace

void setDisplayLossHandler(std::function<void()> handler) {
    handlerOfThread = std::move(handler);
}

} // namespace platform

/// Stands in front of Xlib's own, since each connection has to be told by itself. SDL keeps a second one,
/// which it doesn't give away, for waking the window's thread.
extern "C" Display* XOpenDisplay(char const* name) {
    static auto const open = reinterpret_cast<decltype(&XOpenDisplay)>(dlsym(RTLD_NEXT, "XOpenDisplay"));
    Display* const display = open(name);
    if (display) {
        XSetIOErrorHandler(platform::onDisplayLost);
        XSetIOErrorExitHandler(display, platform::carryOn, nullptr);
    }
    return display;
}
