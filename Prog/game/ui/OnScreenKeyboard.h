#pragma once

#include "crt/Component.h"
#include "game/ui/OnScreenKeyboardImpl.h"
#include "luax/Function.h"

#include <memory>

namespace ui {

/// The keyboard for scripts that draw the text themselves: it calls them for each byte that is typed or
/// deleted. UI thread only.
class OnScreenKeyboard final : public crt::Component<OnScreenKeyboard>, private OnScreenKeyboardListener {
public:
    static constexpr char const* componentName = "OnScreenKeyboard";

    /// The instance, of which the running Lua state holds one use from the first call until it closes.
    static OnScreenKeyboard* acquireForScripts();

    void show();
    /// Calls the close callback if it was shown.
    void hide();
    bool visible() const { return _impl->visible(); }

    /// Each may be empty. The first gets a string of one byte.
    void setCharAddCallback(luax::Function callback) { _charAddCallback = std::move(callback); }
    void setCharDeleteCallback(luax::Function callback) { _charDeleteCallback = std::move(callback); }
    void setKeyboardCloseCallback(luax::Function callback) { _keyboardCloseCallback = std::move(callback); }

private:
    friend Component;

    OnScreenKeyboard();
    ~OnScreenKeyboard() = default;

    static void _releaseForScripts();

    void onCharAdd(char character) override;
    void onCharDelete() override;
    void onKeyboardClose() override;

    std::unique_ptr<OnScreenKeyboardImpl> _impl;
    bool _isHeldByScripts = false;
    luax::Function _charAddCallback;
    luax::Function _charDeleteCallback;
    luax::Function _keyboardCloseCallback;
};

} // namespace ui
