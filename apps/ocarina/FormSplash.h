#pragma once

#include "apps/ocarina/NLib.h"
#include "platform/controls/Form.h"

namespace ocarina {

/// Shows the intro picture, fades it to black and reports `UserEvent::SplashFinished`. The back key cuts it
/// short.
class FormSplash final : public Form,
                         public IActionEventListener,
                         public ITimerEventListener,
                         public IFormBackEventListener {
public:
    /// Without an `owner`, the report goes to the form's parent.
    bool Construct(Control* owner);

    /// Pictures count from 0. One that is shown before the form is initialised fades in.
    void ShowIntroImage(int number);
    void LoadIntroImage(int number);
    /// A PNG file keeps its alpha; any other is made opaque.
    static std::unique_ptr<Bitmap> DecodeResourceImage(String const& fileName);
    /// Deletes the object, if there is one.
    static void SafeRelease(Object* object) { NLib::SafeDelete(object); }

    result OnInitializing() override;
    result OnDraw() override;
    void OnActionPerformed(Control const& source, int actionId) override;
    void OnTimerExpired(Timer& timer) override;
    void OnFormBackRequested(Form&) override { _finish(); }

private:
    void _stepFadeIn();
    void _stepFadeOut();
    void _finish();

    Control* _owner = nullptr;
    int _imageNumber = 0;
    std::unique_ptr<Bitmap> _image;
    Timer _fadeInTimer;
    Timer _holdTimer;
    Timer _fadeOutTimer;
    bool _fadesIn = true;
    /// Of the black that lies over the picture.
    int _alpha = 255;
};

} // namespace ocarina
