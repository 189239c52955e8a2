#pragma once

#include "platform/ui/Container.h"

namespace Tizen::Ui {

/// A container that lies over the frame and, while it is shown, takes all new touches and the keys. It starts
/// hidden. Whoever made it owns it; its bounds are relative to the screen.
class Window : public Container {
public:
    /// Showing it for the first time initialises it.
    void SetShowState(bool isShown) override;

protected:
    Window();

    virtual void _onTouchOutside() {}

private:
    friend class platform::Scene;
};

} // namespace Tizen::Ui
