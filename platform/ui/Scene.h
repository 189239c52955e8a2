#pragma once

#include "platform/graphics/Bitmap.h"
#include "platform/host/InputEvent.h"

#include <vector>

namespace Tizen::Ui {
class Window;
namespace Controls {
class EditField;
class Frame;
} // namespace Controls
} // namespace Tizen::Ui

namespace platform {

/// The controls on the screen, which are the frame and the popups over it: paints them and finds the one that
/// an input is meant for. It owns none of them. UI thread only.
class Scene {
public:
    using Control = Tizen::Ui::Control;
    using EditField = Tizen::Ui::Controls::EditField;

    static Scene& instance();

    /// Terminates the previous frame and initialises this one, which may be null.
    void setFrame(Tizen::Ui::Controls::Frame* frame);
    /// Puts it on top, and initialises it the first time.
    void raisePopup(Tizen::Ui::Window& popup);
    /// Terminates a popup that is about to be deleted.
    void closePopup(Control& popup);
    /// `control` and its children are leaving the screen. Their fingers pass to its container.
    void forget(Control& control);

    EditField* keypadOwner() const { return _keypadOwner; }
    void setKeypadOwner(EditField* field) { _keypadOwner = field; }

    void markChanged() { _isChanged = true; }
    void repaintIfChanged();
    void releaseLayer() { _layer = {}; }

    void touch(event::Touch const& touch);
    void pressKey(Tizen::Ui::KeyCode key);
    void type(std::string const& utf8);
    void pressActionKey();

private:
    struct Finger {
        unsigned id;
        Control* control;
        Tizen::Graphics::Point start;
        /// Its control has left: the container's listeners hear of the rest, but the container itself does
        /// not act.
        bool isInherited = false;
    };

    Tizen::Ui::Window* _topPopup() const;
    static Control* _touchTarget(Control& control, Tizen::Graphics::Point position);
    void _beginTouch(unsigned id, Tizen::Graphics::Point position);
    static void _startScrolling(Finger& finger, Tizen::Graphics::Point position);
    void _sendTouch(Finger finger, TouchPhase phase, Tizen::Graphics::Point position);
    /// False once the control has been hidden, or covered by a popup or a message box, under the finger that
    /// is on it.
    bool _isInReach(Tizen::Ui::Control const& control) const;

    Tizen::Ui::Controls::Frame* _frame = nullptr;
    std::vector<Tizen::Ui::Window*> _popups;
    std::vector<Finger> _fingers;
    EditField* _keypadOwner = nullptr;
    Tizen::Graphics::Bitmap _layer;
    bool _isChanged = false;
};

} // namespace platform
