/*
 * Creates the main form, makes it the current one and relays the application's life cycle to it.
 * The pointer to the form is null until AddControl has returned it, so a change that comes earlier
 * is dropped.
 */
#include "apps/ocarina/SorvintaFrame.h"

#include "apps/ocarina/SorvintaForm.h"

namespace ocarina {

result SorvintaFrame::OnInitializing() {
    auto form = std::make_unique<SorvintaForm>();
    form->Construct();
    _mainForm = AddControl(std::move(form));
    SetCurrentForm(*_mainForm);
    _mainForm->Invalidate(true);
    return Result::Success;
}

void SorvintaFrame::OnForeground() {
    if (_mainForm) {
        _mainForm->OnForeground();
    }
}

void SorvintaFrame::OnBackground() {
    if (_mainForm) {
        _mainForm->OnBackground();
    }
}

void SorvintaFrame::OnScreenOn() {
    if (_mainForm) {
        _mainForm->OnScreenOn();
    }
}

void SorvintaFrame::OnScreenOff() {
    if (_mainForm) {
        _mainForm->OnScreenOff();
    }
}

} // namespace ocarina
