#include "platform/host/DisplayLoss.h"

#include "platform/base/Log.h"

#include <X11/Xlib.h>
#include <dlfcn.h>

namespace platform {
namespace {

thread_local std::function<void(bool isConnected)> handlerOfThread;

void tellHandler(char const* reason, bool isConnected) {
    if (handlerOfThread) {
        log(logTag, "the display has gone away (%s)", reason);
        handlerOfThread(isConnected);
    }
}

int onConnectionLost(Display*) {
    tellHandler("the connection to the X server is lost", false);
    return 0;
}

int onRequestRefused(Display* display, XErrorEvent* error) {
    char reason[256] = "";
    XGetErrorText(display, error->error_code, reason, sizeof reason);
    tellHandler(reason, true);
    return 0;
}

/// In place of ending the process.
void carryOn(Display*, void*) {}

} // namespace

void setDisplayLossHandler(std::function<void(bool isConnected)> handler) {
    handlerOfThread = std::move(handler);
}

} // namespace platform

/// Stands in front of Xlib's own, since each connection has to be told by itself. SDL keeps a second one,
/// which it doesn't give away, for waking the window's thread.
extern "C" Display* XOpenDisplay(char const* name) {
    static auto const open = reinterpret_cast<decltype(&XOpenDisplay)>(dlsym(RTLD_NEXT, "XOpenDisplay"));
    Display* const display = open(name);
    if (display) {
        XSetErrorHandler(platform::onRequestRefused);
        XSetIOErrorHandler(platform::onConnectionLost);
        XSetIOErrorExitHandler(display, platform::carryOn, nullptr);
    }
    return display;
}
