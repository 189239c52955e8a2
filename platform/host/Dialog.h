#pragma once

#include "platform/graphics/Painter.h"
#include "platform/host/Deadline.h"
#include "platform/host/InputEvent.h"

namespace platform {

/// An open message box. It paints a screen layer of its own and takes its input directly, without any
/// control, so that it can live entirely on whichever thread asked for it.
class Dialog {
public:
    enum class Outcome { Confirmed, Cancelled, Abandoned };

    /// The first button confirms; a second one cancels.
    Dialog(String title, String text, std::vector<String> buttons);

    /// Shows the box and blocks until it is answered, `timeout` is over or the application ends.
    Outcome run(Clock::duration timeout);

    /// The innermost box that the calling thread is running, or null.
    static Dialog* current();
    /// False for an event that is not the box's business.
    bool handle(InputEvent const& event);

private:
    void _serveAlone(Clock::time_point end);
    bool _isAnswered();
    bool _handleTouch(event::Touch const& touch);
    void _paint();

    String _title;
    String _text;
    std::vector<String> _buttons;
    std::vector<Rectangle> _buttonBounds;
    /// The finger that is on a button, and that button.
    std::optional<unsigned> _finger;
    size_t _pressedButton = 0;
    std::optional<bool> _isConfirmed;
};

} // namespace platform
