#pragma once

#include "platform/controls/ButtonBase.h"

namespace Tizen::Ui::Controls {

/// A caption with an on/off switch at its right end. A tap anywhere on it flips the switch.
class CheckButton : public ButtonBase {
public:
    CheckButton();

    /// Since every tap flips the switch, `selectedId` is never sent.
    void SetActionId(int checkedId, int uncheckedId, int selectedId);

    bool IsSelected() const { return _isSelected; }
    /// Sends no action.
    void SetSelected(bool isSelected);
    /// Of the switch while it is on.
    void SetAccentColor(Graphics::Color color);

private:
    void _paint(platform::Painter& painter) override;
    void _onTapped() override;

    int _checkedId = 0;
    int _uncheckedId = 0;
    bool _isSelected = false;
    Graphics::Color _accent;
};

} // namespace Tizen::Ui::Controls
