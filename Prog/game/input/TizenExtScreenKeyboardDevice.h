#pragma once

#include "game/inp/Device.h"
#include "game/inp/KeypadOverlay.h"
#include "game/input/KeyboardSignals.h"
#include "game/input/ScreenKeyboard.h"
#include "platform/base/Encoding.h"

#include <array>

namespace input {

/// The keyboard for whole lines. While it is active an edit field lies over the game, and the keypad's send
/// key hands the field's text to `onSendPressed`. None of its keys is ever down. UI thread only.
class TizenExtScreenKeyboardDevice final : public inp::DeviceBase,
                                           private Tizen::Ui::ITextEventListener,
                                           private Tizen::Ui::IKeypadEventListener {
public:
    explicit TizenExtScreenKeyboardDevice(inp::Manager& manager);
    ~TizenExtScreenKeyboardDevice() override;

    char const* getName() const override { return screenKeyboardName; }
    inp::DeviceType getType() const override { return inp::DeviceType::Keyboard; }
    bool activate(bool on) override;
    float const* getKeyValues() const override { return _keyValues.data(); }
    uint32_t getKeyFlags(int) const override { return inp::KeyIsButton; }
    char const* getKeyName(int) const override { return ""; }

    /// Where the field lies on a screen of this size.
    static Tizen::Graphics::Rectangle fieldBounds(float screenWidth, float screenHeight);

private:
    using Control = Tizen::Ui::Control;

    static constexpr int keyCount = 105;

    void show();
    void hide();
    /// Sends the text, unless it is empty, and leaves the field and the name empty.
    void setEnter();
    /// Exchanges the name that the text begins with.
    void setPlayerName(KeyboardText name);

    void OnTextValueChanged(Control const& source) override;
    void OnTextValueChangeCanceled(Control const& source) override;
    void OnKeypadWillOpen(Control& source) override;
    void OnKeypadOpened(Control& source) override;
    void OnKeypadClosed(Control& source) override;
    void OnKeypadActionPerformed(Control& source, Tizen::Ui::KeypadAction action) override;

    Tizen::Base::String _decodeName(KeyboardText const& name) const;

    std::array<float, keyCount> _keyValues{};
    Tizen::Base::String _prefix;
    std::unique_ptr<Tizen::Text::Encoding> _encoding = Tizen::Text::Encoding::GetEncodingN("UTF-16LE");
    Tizen::Graphics::FloatRectangle _screenBounds = inp::KeypadOverlay::screenBounds();
    inp::KeypadOverlay _overlay;
};

} // namespace input
