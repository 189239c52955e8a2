#pragma once

#include "apps/ocarina/BaseForm.h"

namespace ocarina {

class PopupColor;

/// The settings: auto-play and the two colours. It changes the live settings; its caller applies and saves
/// them on `UserEvent::SetupClosed`.
class FormSetup final : public BaseForm {
public:
    ~FormSetup() override;

    void Construct();

    result OnInitializing() override;
    void OnUserEventReceivedN(int eventId, std::unique_ptr<ArrayList> arguments) override;
    void OnActionPerformed(Control const& source, int actionId) override;
    void OnBackKey() override;

private:
    void SetupControls();
    void UpdateColorButtons();
    void OpenColorPopup();

    Button* _backColorButton = nullptr;
    Button* _holeColorButton = nullptr;
    /// Owned; null while it is closed.
    PopupColor* _colorPopup = nullptr;
};

} // namespace ocarina
