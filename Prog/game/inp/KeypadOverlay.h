#pragma once

#include "platform/controls/EditField.h"

#include <vector>

namespace Tizen::Ui::Controls {
class Form;
}

namespace inp {

/// What both screen keyboards put over the game: a transparent form with one edit field, whose keypad is
/// open. Touches on the form still reach the game. There is one keypad, which the overlay that was shown last
/// has, and gives back to the one below. UI thread only.
class KeypadOverlay {
public:
    using EditField = Tizen::Ui::Controls::EditField;

    /// In UTF-16 units.
    static constexpr int maxTextLength = 100;

    KeypadOverlay() = default;
    KeypadOverlay(KeypadOverlay const&) = delete;
    KeypadOverlay& operator=(KeypadOverlay const&) = delete;
    ~KeypadOverlay() { hide(); }

    /// Those of the application's frame; empty without one.
    static Tizen::Graphics::FloatRectangle screenBounds();

    /// An empty field for `show`, to which the caller adds its text and its listeners.
    static std::unique_ptr<EditField> createField(Tizen::Graphics::Rectangle const& bounds,
                                                  int maxLength = maxTextLength);

    /// Does nothing while it is shown, and without a frame.
    void show(std::unique_ptr<EditField> field);
    /// The field's listeners may call it.
    void hide();

    bool isShown() const { return _field != nullptr; }
    /// Null while it is hidden.
    EditField* field() const { return _field; }

private:
    /// Those that are shown, in this order.
    static inline std::vector<KeypadOverlay*> _shown;

    // The frame owns these.
    Tizen::Ui::Controls::Form* _form = nullptr;
    EditField* _field = nullptr;
};

/// The platform's controls may leave another drawing context current than the game's.
void restoreDrawingContext();

} // namespace inp
