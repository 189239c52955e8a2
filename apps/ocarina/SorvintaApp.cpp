/*
 * Creates the frame at start-up and relays foreground, background and screen changes to it. The
 * pointer to the frame stays null until AddFrame has taken the frame over, so a change that comes
 * earlier is dropped.
 */
#include "apps/ocarina/SorvintaApp.h"

#include "apps/ocarina/SorvintaFrame.h"

namespace ocarina {

Tizen::App::UiApp* SorvintaApp::CreateInstance() {
    return new SorvintaApp;
}

bool SorvintaApp::OnAppInitialized() {
    auto frame = std::make_unique<SorvintaFrame>();
    frame->Construct();
    frame->SetName("Sorvinta");
    _frame = AddFrame(std::move(frame));
    return true;
}

void SorvintaApp::OnForeground() {
    if (_frame) {
        _frame->OnForeground();
    }
}

void SorvintaApp::OnBackground() {
    if (_frame) {
        _frame->OnBackground();
    }
}

void SorvintaApp::OnScreenOn() {
    if (_frame) {
        _frame->OnScreenOn();
    }
}

void SorvintaApp::OnScreenOff() {
    if (_frame) {
        _frame->OnScreenOff();
    }
}

} // namespace ocarina
