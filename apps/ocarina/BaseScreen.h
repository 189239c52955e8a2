#pragma once

#include "apps/ocarina/NLib.h"
#include "apps/ocarina/TimedRedraw.h"
#include "platform/controls/ScrollPanel.h"

namespace ocarina {

/// What the app's forms and popups have in common. A control that the layout lacks is skipped.
template <typename ScreenClass>
class BaseScreen : public TimedRedraw<ScreenClass>, public IActionEventListener, public IKeyEventListener {
public:
    result OnInitializing() override {
        this->AddKeyEventListener(*this);
        if (_wantsScrollPanel) {
            Rectangle const client = this->GetClientAreaBounds();
            _scrollPanel = this->AddControl(std::make_unique<ScrollPanel>());
            _scrollPanel->Construct({0, 0, client.width, client.height});
        }
        return TimedRedraw<ScreenClass>::OnInitializing();
    }

    result OnDraw() override {
        TimedRedraw<ScreenClass>::OnDraw();
        if (this->GetCanvas() && _background) {
            this->GetCanvas()->DrawBitmap(Rectangle{0, 0, this->GetWidth(), this->GetHeight()}, *_background);
        }
        return Result::Success;
    }

    void OnActionPerformed(Control const&, int) override {}

    void OnKeyReleased(Control const&, KeyCode key) override {
        if (key == KeyCode::Back) {
            OnBackKey();
        }
    }

    virtual void OnBackKey() = 0;

    /// Has the button of that name send `actionId` to this screen, and returns it.
    Button* SetButtonAction(String const& name, int actionId) {
        auto* const button = this->template GetControl<Button>(name);
        if (button) {
            button->SetActionId(actionId);
            button->AddActionEventListener(*this);
        }
        return button;
    }

    void SetButtonTextFromResource(String const& stringId, String const& name) {
        _setTextFromResource(stringId, this->template GetControl<Button>(name));
    }

    void SetLabelTextFromResource(String const& stringId, String const& name) {
        _setTextFromResource(stringId, this->template GetControl<Label>(name));
    }

    void SetBackgroundBitmap(String const& fileName) { SetBackgroundBitmap(NLib::LoadBitmap(fileName)); }
    void SetBackgroundBitmap(std::unique_ptr<Bitmap> bitmap) { _background = std::move(bitmap); }

protected:
    // A derived class sets these two before its initialisation.
    String _title;
    bool _wantsScrollPanel = false;

    /// Covers the client area, if it was wanted.
    ScrollPanel* _scrollPanel = nullptr;

private:
    static void _setTextFromResource(String const& stringId, Label* label) {
        if (String text; label && !IsFailed(NLib::GetResourceString(stringId, text))) {
            label->SetText(text);
        }
    }

    std::unique_ptr<Bitmap> _background;
};

} // namespace ocarina
