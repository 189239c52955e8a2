#pragma once

#include "apps/ocarina/BasePopup.h"
#include "platform/controls/ColorPicker.h"

namespace ocarina {

/// Edits copies of the hole colour and the background colour. Only confirming makes them the live settings.
class PopupColor final : public BasePopup, public IColorChangeEventListener {
public:
    void Construct(Form* owner);

    void SelectHoleColor() { _select(false); }
    void SelectBackColor() { _select(true); }

    result OnInitializing() override;
    result OnDraw() override;
    void OnActionPerformed(Control const& source, int actionId) override;
    void OnBackKey() override;
    void OnColorChanged(Control const& source, Color const& color) override;

private:
    void SetupControls();
    /// Each button shows its colour, with its caption in the other one.
    void UpdateColorButtons();
    static void DrawSelectionFrame(Canvas& canvas, Rectangle const& rectangle, Color fill, Color outline);

    void _select(bool editsBackColor);
    Color& _editedColor() { return _editsBackColor ? _backColor : _holeColor; }

    Button* _holeColorButton = nullptr;
    Button* _backColorButton = nullptr;
    ColorPicker* _picker = nullptr;
    bool _editsBackColor = false;
    Color _holeColor;
    Color _backColor;
};

} // namespace ocarina
