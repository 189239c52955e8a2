#pragma once

#include <functional>

namespace platform {

/// Calls `handler` when this thread finds that the X server is gone, where Xlib would end the process. The
/// connection stays unusable, and some of SDL's loops would wait for it for ever, so `handler` should not
/// return. Other threads carry on as if nothing had happened.
void setDisplayLossHandler(std::function<void()> handler);

} // namespace platform
