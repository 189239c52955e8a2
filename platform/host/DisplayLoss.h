#pragma once

#include <functional>

namespace platform {

/// Calls `handler` where Xlib would end the process, and logs why. When the server has refused something, as
/// it does once another program has destroyed the window, the connection lives on, and so can this thread.
/// When this thread finds that the server is gone, the connection stays unusable, and some of SDL's loops
/// would wait for ever; so `handler` should not return then. Other threads carry on as if nothing had
/// happened.
void setDisplayLossHandler(std::function<void(bool isConnected)> handler);

} // namespace platform
