#pragma once

#include "apps/ocarina/BaseScreen.h"
#include "platform/controls/Frame.h"

namespace ocarina {

/// The base of the app's full screens. The frame owns a form once it has been added.
class BaseForm : public BaseScreen<Form>, public ITouchEventListener, public IPlayerEventListener {
public:
    /// The parts of a form that is not built from a resource.
    struct Parts {
        bool indicator = false;
        bool title = false;
        bool header = false;
        bool footer = false;
        bool softKey0 = false;
        bool softKey1 = false;
        bool option = false;

        /// A title takes the place of a header, and a footer that of the soft keys.
        unsigned GetStyle() const;
    };

    ~BaseForm() override;

    using Form::Construct;
    bool Construct(Parts const& parts);

    result OnInitializing() override;
    result OnDraw() override;
    void OnPlayerEndOfClip() override;

    /// Adds `form` to the frame and makes it the current one. Its user events go to `caller`.
    void ShowForm(std::unique_ptr<BaseForm> form, Control* caller);
    /// The same, with a picture of `caller` under `overlay` as the new form's background.
    void ShowFormOverCapture(std::unique_ptr<BaseForm> form, Control& caller, Color overlay);
    /// Removes the frame's current form, which destroys it.
    void CloseCurrentForm();
    void SendUserEventToCaller(int eventId);

    void SetBackground(std::unique_ptr<Bitmap> bitmap, Color overlay);
    /// Makes the form its own touch listener.
    void EnableTouch(bool isMultipoint);
    void TerminateApp();

    void PrepareSoundPlayer();
    /// Repeats the sound until another one is played or the form ends.
    void PlaySound(String const& path);

protected:
    /// Null until the form is initialised.
    Frame* GetFrame() const { return _frame; }

private:
    Parts _parts;
    Control* _caller = nullptr;
    Frame* _frame = nullptr;
    Color _overlay = Colors::Transparent;
    std::unique_ptr<Player> _soundPlayer;
};

} // namespace ocarina
