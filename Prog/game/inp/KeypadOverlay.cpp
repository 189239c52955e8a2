/*
 * Puts a transparent form with an edit field over the application's frame and opens the keypad for
 * it. `show` passes the field to the form and the form to the frame, and keeps plain pointers to
 * both. An overlay is in `_shown` exactly while it has a field, so `hide` can reopen the keypad
 * for the last one left there.
 */
#include "game/inp/KeypadOverlay.h"

#include "gfx/rhw/Device.h"
#include "os/tizen/CommonInputListener.h"
#include "platform/controls/Frame.h"

namespace inp {
namespace {

namespace controls = Tizen::Ui::Controls;

class KeyboardForm final : public controls::Form {
private:
    result OnInitializing() override {
        _input.attach();
        return Tizen::Result::Success;
    }

    os::tizen::CommonInputListener _input{*this};
};

controls::Frame* applicationFrame() {
    os::tizen::Tackle const* const tackle = os::tizen::Tackle::instance();
    return tackle ? tackle->frame() : nullptr;
}

} // namespace

Tizen::Graphics::FloatRectangle KeypadOverlay::screenBounds() {
    controls::Frame const* const frame = applicationFrame();
    return frame ? frame->GetBoundsF() : Tizen::Graphics::FloatRectangle();
}

std::unique_ptr<controls::EditField> KeypadOverlay::createField(Tizen::Graphics::Rectangle const& bounds,
                                                                int maxLength) {
    auto field = std::make_unique<EditField>();
    field->Construct(bounds, controls::EditFieldStyle::Normal, controls::InputStyle::Overlay,
                     controls::EditFieldTitleStyle::None, false, maxLength, controls::GroupStyle::Single);
    return field;
}

void KeypadOverlay::show(std::unique_ptr<EditField> field) {
    controls::Frame* const frame = applicationFrame();
    // The overlay owns nothing yet, so a field that is refused here is destroyed with the
    // parameter.
    if (!frame || isShown()) {
        return;
    }
    auto form = std::make_unique<KeyboardForm>();
    form->Construct(controls::FormStyle::Normal);
    form->SetOrientation(frame->GetOrientation());
    // Zero alpha lets the game show through.
    form->SetBackgroundColor(Tizen::Graphics::Color(0, 0, 0, 0));
    _field = form->AddControl(std::move(field));
    _form = frame->AddControl(std::move(form));
    frame->SetCurrentForm(*_form);
    _field->ShowKeypad();
    _form->Invalidate(true);
    _shown.push_back(this);
}

void KeypadOverlay::hide() {
    // Both pointers are cleared before any control is touched, so a listener that calls `hide`
    // again while the keypad closes finds no field and returns.
    EditField* const field = std::exchange(_field, nullptr);
    controls::Form* const form = std::exchange(_form, nullptr);
    if (!field) {
        return;
    }
    std::erase(_shown, this);
    // Without the frame, its controls have gone too.
    if (controls::Frame* const frame = applicationFrame()) {
        // The field is still needed here, so the keypad closes before the controls are removed.
        field->HideKeypad();
        form->RemoveControl(*field);
        frame->RemoveControl(*form);
        if (!_shown.empty()) {
            _shown.back()->_field->ShowKeypad();
        }
    }
    restoreDrawingContext();
}

// Does nothing when there is no rendering device.
void restoreDrawingContext() {
    if (gfx::rhw::Device* const device = gfx::rhw::Device::instance()) {
        device->makeCurrent();
    }
}

} // namespace inp
