#pragma once

#include <functional>

namespace platform {

/// Calls `handler` where Xlib would end the process: when this thread finds that the X server is gone, or
/// that another program has destroyed the window. That is logged. SDL can't go on then, and some of its loops
/// would wait for ever, so `handler` should not return. Other threads carry on as if nothing had happened.
void setDisplayLossHandler(std::function<void()> handler);

} // namespace platform
