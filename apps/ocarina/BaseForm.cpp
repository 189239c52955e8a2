/*
 * Gives the app's screens their style, title, overlay, navigation and looping sound. ShowForm
 * hands a new form to the frame and notes who called it, and SendUserEventToCaller later reports
 * back to that caller. Navigation needs the frame, which is found during initialisation, so a form
 * can show another one just after it has been added to a frame itself.
 */
#include "apps/ocarina/BaseForm.h"

#include "platform/ui/Touch.h"

namespace ocarina {

unsigned BaseForm::Parts::GetStyle() const {
    unsigned style = FormStyle::Normal;
    style |= title ? FormStyle::Title : header ? FormStyle::Header : 0;
    style |= indicator ? FormStyle::Indicator : 0;
    style |= footer ? FormStyle::Footer : 0;
    style |= softKey0 && !footer ? FormStyle::SoftKey0 : 0;
    // An option asks for the second soft key even beside a footer, whereas softKey1 alone gives
    // way to it.
    style |= (softKey1 && !footer) || option ? FormStyle::SoftKey1 : 0;
    return style;
}

BaseForm::~BaseForm() {
    NLib::SafeDeletePlayer(_soundPlayer);
}

bool BaseForm::Construct(Parts const& parts) {
    _parts = parts;
    Form::Construct(parts.GetStyle());
    return true;
}

result BaseForm::OnInitializing() {
    _frame = dynamic_cast<Frame*>(GetParent());
    // A header keeps the text that it was given.
    if (_parts.title || (!_parts.header && !_title.IsEmpty())) {
        // A form built from a resource has no parts set, so a title that its class supplied is
        // still shown.
        SetTitleText(_title, HorizontalAlignment::Center);
    }
    return BaseScreen::OnInitializing();
}

result BaseForm::OnDraw() {
    BaseScreen::OnDraw();
    // Painted after the base has drawn the background, so that the overlay tints the picture
    // instead of lying beneath it.
    if (GetCanvas() && _overlay != Colors::Transparent) {
        GetCanvas()->FillRectangle(_overlay, GetBounds());
    }
    return Result::Success;
}

void BaseForm::OnPlayerEndOfClip() {
    if (_soundPlayer) {
        // Starting again at each end of the clip is what makes the sound loop.
        _soundPlayer->Stop();
        _soundPlayer->Play();
    }
}

void BaseForm::ShowForm(std::unique_ptr<BaseForm> form, Control* caller) {
    form->_caller = caller;
    BaseForm& shown = *_frame->AddControl(std::move(form));
    _frame->SetCurrentForm(shown);
    shown.Invalidate(true);
}

void BaseForm::ShowFormOverCapture(std::unique_ptr<BaseForm> form, Control& caller, Color overlay) {
    // Taken before the move, which leaves `form` null.
    BaseForm& shown = *form;
    ShowForm(std::move(form), &caller);
    shown.SetBackground(caller.GetCapturedBitmapN(), overlay);
}

void BaseForm::CloseCurrentForm() {
    if (Form* const current = _frame->GetCurrentForm()) {
        // The current form may be this very one, so its members must not be touched after the
        // call.
        _frame->RemoveControl(*current);
    }
}

void BaseForm::SendUserEventToCaller(int eventId) {
    if (_caller) {
        _caller->SendUserEvent(eventId, nullptr);
    }
}

void BaseForm::SetBackground(std::unique_ptr<Bitmap> bitmap, Color overlay) {
    SetBackgroundBitmap(std::move(bitmap));
    _overlay = overlay;
}

void BaseForm::EnableTouch(bool isMultipoint) {
    AddTouchEventListener(*this);
    Touch().SetMultipointEnabled(*this, isMultipoint);
}

void BaseForm::TerminateApp() {
    NLib::Terminate();
}

void BaseForm::PrepareSoundPlayer() {
    if (_soundPlayer) {
        // The player is built once and reused; closing it frees it for the next file.
        _soundPlayer->Stop();
        _soundPlayer->Close();
    } else {
        _soundPlayer = std::make_unique<Player>();
        _soundPlayer->Construct(*this);
    }
}

void BaseForm::PlaySound(String const& path) {
    constexpr int volume = 90;
    // One letter and an extension.
    constexpr int shortestPath = 5;
    PrepareSoundPlayer();
    _soundPlayer->SetVolume(volume);
    if (path.GetLength() >= shortestPath) {
        _soundPlayer->OpenFile(path);
    }
    _soundPlayer->Play();
}

} // namespace ocarina
