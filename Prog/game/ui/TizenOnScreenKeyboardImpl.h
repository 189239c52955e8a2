#pragma once

#include "game/inp/KeypadOverlay.h"
#include "game/ui/OnScreenKeyboardImpl.h"

#include <string>

namespace ui {

/// Opens the keypad of an edit field that can hardly be seen, and reports each change of its text as
/// deletions and additions. The field starts empty, so the first change after a new `show` deletes the whole
/// old text.
class TizenOnScreenKeyboardImpl final : public OnScreenKeyboardImpl, private Tizen::Ui::ITextEventListener {
public:
    /// Bytes beyond these aren't reported.
    static constexpr size_t maxTextBytes = 127;

    void setListener(OnScreenKeyboardListener* listener) override { _listener = listener; }
    void show() override;
    void hide() override;
    bool visible() const override { return _overlay.isShown(); }

private:
    void OnTextValueChanged(Tizen::Ui::Control const& source) override;
    void OnTextValueChangeCanceled(Tizen::Ui::Control const& source) override;

    void _applyText(std::string_view text);

    OnScreenKeyboardListener* _listener = nullptr;
    /// As the listener knows it.
    std::string _text;
    inp::KeypadOverlay _overlay;
};

} // namespace ui
