#pragma once

#include "crt/ext/DisplayDescription.h"

namespace crt::ext::main::detail {

/// All that the shell does with the graphics device. For the UI thread, unless a function says otherwise.
class Graphics {
public:
    /// Creates the device and runs the shell's own start-up list. `stop` is due either way.
    bool start(DisplayDescription const& display);
    void stop();

    /// Around a stay in the background, during which there are no GL resources. Neither minds being repeated.
    void suspend();
    void resume();

    /// Around the render callback, on the thread that draws.
    void beginFrame();
    void present();

    /// Before the render thread starts and after it has ended. In between, the UI thread cannot reach the
    /// screen.
    void lendToRenderThread();
    void takeBackFromRenderThread();

    /// The first and the last thing that the render thread does.
    void enterRenderThread();
    void leaveRenderThread();
};

} // namespace crt::ext::main::detail
