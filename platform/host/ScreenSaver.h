#pragma once

struct SDL_Window;

namespace platform {

/// Keeps the desktop's screen saver away, or no longer. For the window's thread.
void holdScreenSaver(SDL_Window* window, bool holds);

} // namespace platform
