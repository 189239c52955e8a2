#pragma once

#include "game/ui/InputCodes.h"

namespace ui {

class InputAdaptor;

/// Receives input once it is added to the `InputProxy`; its adaptor says which. It may be destroyed at any
/// time, also from within `processInput`. UI thread only.
class InputHandler {
public:
    InputHandler();
    InputHandler(InputHandler const&) = delete;
    InputHandler& operator=(InputHandler const&) = delete;
    virtual ~InputHandler();

    /// The value is the real device for a key, and otherwise 0. Only cursor codes have an x and a y.
    virtual void processInput(int code, int value, float x, float y) = 0;

    InputAdaptor& getAdaptor() const { return *_adaptor; }

private:
    InputAdaptor* _adaptor;
};

} // namespace ui
