#include "platform/host/ScreenSaver.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/extensions/scrnsaver.h>

namespace platform {

void holdScreenSaver(SDL_Window* window, bool holds) {
    if (holds) {
        SDL_DisableScreenSaver();
    } else if (!SDL_IsScreenSaverEnabled()) {
        SDL_EnableScreenSaver();
        // SDL leaves this out when there is no D-Bus session.
        SDL_SysWMinfo info;
        SDL_VERSION(&info.version);
        if (SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11) {
            XScreenSaverSuspend(info.info.x11.display, false);
        }
    }
}

} // namespace platform
