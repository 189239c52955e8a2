#pragma once

#include "platform/controls/ButtonBase.h"

namespace Tizen::Ui::Controls {

/// Sends its action id when tapped.
class Button : public ButtonBase {
public:
    Button();

    void SetActionId(int actionId) { _actionId = actionId; }

    /// Of the button at rest; a finger darkens it.
    void SetColor(Graphics::Color color) { SetBackgroundColor(color); }
    void SetNormalBackgroundBitmap(Graphics::Bitmap const& bitmap) { SetBackgroundBitmap(bitmap); }
    void SetPressedBackgroundBitmap(Graphics::Bitmap const& bitmap);

private:
    void _paint(platform::Painter& painter) override;
    void _onTapped() override { _perform(_actionId); }

    int _actionId = 0;
    Graphics::Bitmap _pressedBitmap;
};

} // namespace Tizen::Ui::Controls
