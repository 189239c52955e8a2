#pragma once

#include "game/inp/KeypadOverlay.h"
#include "game/ui/OnScreenKeyboardImpl.h"

#include <string>

namespace ui {

/// Opens the keypad of an edit field that can hardly be seen, and reports each change of its text as
/// deletions and additions. The text outlives `hide`, so that it can still be deleted after a new `show`.
class TizenOnScreenKeyboardImpl final : public OnScreenKeyboardImpl, private Tizen::Ui::ITextEventListener {
public:
    void setListener(OnScreenKeyboardListener* listener) override { _listener = listener; }
    void show() override;
    void hide() override;
    bool visible() const override { return _overlay.isShown(); }

private:
    void OnTextValueChanged(Tizen::Ui::Control const& source) override;
    void OnTextValueChangeCanceled(Tizen::Ui::Control const& source) override;

    void _reportChange(std::string_view from, std::string_view to) const;
    void _makeRoom();

    OnScreenKeyboardListener* _listener = nullptr;
    /// The end of all that was typed, in UTF-8.
    std::string _text;
    inp::KeypadOverlay _overlay;
};

} // namespace ui
