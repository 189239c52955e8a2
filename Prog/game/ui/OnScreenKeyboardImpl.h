#pragma once

namespace ui {

/// Hears how the text changes at its end, in bytes of UTF-8.
class OnScreenKeyboardListener {
public:
    virtual void onCharAdd(char character) = 0;
    virtual void onCharDelete() = 0;
    virtual void onKeyboardClose() = 0;

protected:
    ~OnScreenKeyboardListener() = default;
};

/// The platform's side of the `OnScreenKeyboard`.
class OnScreenKeyboardImpl {
public:
    virtual ~OnScreenKeyboardImpl() = default;

    /// Before it is shown.
    virtual void setListener(OnScreenKeyboardListener* listener) = 0;
    virtual void show() = 0;
    virtual void hide() = 0;
    virtual bool visible() const = 0;
};

} // namespace ui
