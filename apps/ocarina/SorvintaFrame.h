#pragma once

#include "apps/ocarina/PlatformNames.h"
#include "platform/controls/Frame.h"

namespace ocarina {

class SorvintaForm;

/// The app's frame: makes the main form, and passes the life cycle on to it.
class SorvintaFrame final : public Frame {
public:
    result OnInitializing() override;

    void OnForeground();
    void OnBackground();
    void OnScreenOn();
    void OnScreenOff();

private:
    SorvintaForm* _mainForm = nullptr;
};

} // namespace ocarina
