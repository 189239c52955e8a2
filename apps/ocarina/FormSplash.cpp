/*
 * Shows a picture by handing control from one timer to the next: hold, then darken step by step,
 * then either the next picture or the report to the receiver. The steps share `_alpha`, the
 * opacity of the black that OnDraw() lays over the picture, and ask for a redraw after changing
 * it. Initialising turns the fade-in off, so from then on a picture starts uncovered and goes
 * straight to the hold.
 */
#include "apps/ocarina/FormSplash.h"

#include "apps/ocarina/UserEvents.h"
#include "platform/media/Image.h"

namespace ocarina {
namespace {

constexpr int skipAction = 101;
constexpr int imageCount = 1;
constexpr int holdMilliseconds = 2000;
constexpr int fadeStepMilliseconds = 30;
constexpr int fadeStep = 16;
constexpr int opaque = 255;

} // namespace

bool FormSplash::Construct(Control* owner) {
    _owner = owner;
    for (Timer* timer : {&_fadeInTimer, &_holdTimer, &_fadeOutTimer}) {
        timer->Construct(*this);
    }
    Form::Construct("IDF_FORM_SPLASH");
    return true;
}

void FormSplash::ShowIntroImage(int number) {
    LoadIntroImage(number);
    // Black starts opaque for a fade-in, which then thins it out, and clear otherwise.
    _alpha = _fadesIn ? opaque : 0;
    if (_fadesIn) {
        _fadeInTimer.Start(fadeStepMilliseconds);
    } else {
        _holdTimer.Start(holdMilliseconds);
    }
}

void FormSplash::LoadIntroImage(int number) {
    constexpr int maxNameLength = 32;
    // File names count from 1, so number 0 loads intro01.png.
    _image = NLib::LoadBitmap(String::Format(maxNameLength, "intro%02d.png", number + 1));
}

std::unique_ptr<Bitmap> FormSplash::DecodeResourceImage(String const& fileName) {
    return Image().DecodeN("/Res/" + fileName,
                           fileName.EndsWith("png") ? PixelFormat::Argb8888 : PixelFormat::Rgb565);
}

result FormSplash::OnInitializing() {
    SetFormBackEventListener(this);
    _fadesIn = false;
    ShowIntroImage(_imageNumber);
    return Result::Success;
}

result FormSplash::OnDraw() {
    auto const canvas = GetCanvasN();
    if (_image) {
        canvas->DrawBitmap(GetClientAreaBounds(), *_image);
    }
    canvas->FillRectangle({0, 0, 0, static_cast<std::uint8_t>(_alpha)}, GetClientAreaBounds());
    return Result::Success;
}

void FormSplash::OnActionPerformed(Control const&, int actionId) {
    if (actionId == skipAction) {
        _finish();
    }
}

void FormSplash::OnTimerExpired(Timer& timer) {
    // The three timers share this listener, so the address tells which one ran out.
    if (&timer == &_fadeInTimer) {
        _stepFadeIn();
    } else if (&timer == &_holdTimer) {
        _fadeOutTimer.Start(fadeStepMilliseconds);
    } else if (&timer == &_fadeOutTimer) {
        _stepFadeOut();
    }
}

void FormSplash::_stepFadeIn() {
    _alpha -= fadeStep;
    // From 255, fifteen steps leave 15; the sixteenth gives -1, which is clamped to 0 and starts
    // the hold.
    if (_alpha < 0) {
        _alpha = 0;
        _holdTimer.Start(holdMilliseconds);
    } else {
        _fadeInTimer.Start(fadeStepMilliseconds);
    }
    RequestRedraw(true);
}

void FormSplash::_stepFadeOut() {
    _alpha += fadeStep;
    // From 0, fifteen steps reach 240. The sixteenth gives 256, which ends the fade and moves on
    // to the next picture or the report.
    if (_alpha <= opaque) {
        _fadeOutTimer.Start(fadeStepMilliseconds);
        RequestRedraw(true);
        return;
    }
    _alpha = opaque;
    if (++_imageNumber < imageCount) {
        ShowIntroImage(_imageNumber);
    } else {
        _finish();
    }
}

void FormSplash::_finish() {
    if (Control* const receiver = _owner ? _owner : GetParent()) {
        receiver->SendUserEvent(UserEvent::SplashFinished, nullptr);
    }
}

} // namespace ocarina
