/*
 * Shows a modal box and blocks the calling thread until the box is confirmed, cancelled or
 * abandoned. `run` paints it, then waits in the session's loop on the UI thread, or in a loop of
 * its own on another. User input goes to `handle`, which sets `_isConfirmed`; an answer taken from
 * the input queue sets it through `_isAnswered`, which both ways of waiting poll. `_paint` also
 * records the buttons' bounds for the hit tests in `_handleTouch`, so it has to run before the
 * first touch.
 */
#include "platform/host/Dialog.h"

#include "platform/host/EventLoop.h"
#include "platform/host/InputQueue.h"
#include "platform/host/Screen.h"
#include "platform/host/Session.h"
#include "platform/ui/Look.h"

#include <utility>

namespace platform {
namespace {

/// Boxes of different threads wait for each other; the UI thread's may nest.
std::recursive_mutex oneAtATime;
thread_local Dialog* currentDialog = nullptr;

} // namespace

// There must be at least one button, as `_paint` divides by their number. The first one confirms
// and the others cancel.
Dialog::Dialog(String title, String text, std::vector<String> buttons)
    : _title(std::move(title)), _text(std::move(text)), _buttons(std::move(buttons)) {}

Dialog::Outcome Dialog::run(Clock::duration timeout) {
    std::lock_guard lock(oneAtATime);
    Dialog* const outer = std::exchange(currentDialog, this);
    _paint();
    // A box may come before the first foreground, and the line that answers it must still get its turn.
    InputQueue::instance().startScript();

    if (Session::instance().isUiThread()) {
        Session::instance().runUntil([this] { return _isAnswered(); }, timeout);
    } else {
        _serveAlone(Clock::now() + timeout);
    }

    currentDialog = outer;
    if (outer) {
        // The inner box has taken the outer one's place on the screen, so the outer one has to be
        // painted again.
        outer->_paint();
    } else {
        Screen::instance().setDialog({});
    }
    return !_isConfirmed ? Outcome::Abandoned : *_isConfirmed ? Outcome::Confirmed : Outcome::Cancelled;
}

Dialog* Dialog::current() {
    return currentDialog;
}

bool Dialog::handle(InputEvent const& event) {
    if (auto const* touch = event.as<event::Touch>()) {
        return _handleTouch(*touch);
    }
    auto const* key = event.as<event::Key>();
    if (key && key->code == Tizen::Ui::KeyCode::Back) {
        _isConfirmed = false;
    } else if (event.as<event::Enter>()) {
        _isConfirmed = true;
    }
    // Any key is consumed, though only Back answers. Text is consumed too, so `_serveAlone`
    // doesn't pass it on to the session.
    return key || event.as<event::Enter>() || event.as<event::Text>();
}

void Dialog::_serveAlone(Clock::time_point end) {
    InputQueue& input = InputQueue::instance();
    Session& session = Session::instance();
    input.claim();
    while (!_isAnswered() && !session.isEnding() && Clock::now() < end) {
        input.sleepUntil(end);
        input.beginTurn();
        // Stops taking events as soon as there is an answer, so later ones stay in the queue.
        while (auto const event = _isConfirmed ? std::nullopt : input.take()) {
            if (auto const* screenshot = event->as<event::Screenshot>()) {
                session.saveScreenshot(screenshot->path);
            } else if (event->as<event::Quit>()) {
                session.requestEnd();
            } else if (!handle(*event)) {
                // Captures the event by value, since the posted call may run after this loop has
                // moved on.
                EventLoop::instance().post(&session, [&session, event] { session.deliver(*event); });
            }
        }
    }
    input.release();
}

bool Dialog::_isAnswered() {
    if (!_isConfirmed) {
        // With a window the user decides, so there is no default. Without one, confirming is
        // handed over as the answer for when nobody gives any.
        auto const whenNobodyAnswers = Session::instance().hasWindow() ? std::nullopt : std::optional(true);
        _isConfirmed = InputQueue::instance().takeAnswer(whenNobodyAnswers);
    }
    return _isConfirmed.has_value();
}

bool Dialog::_handleTouch(event::Touch const& touch) {
    Point const position = look::toLayout(touch.position);
    if (touch.phase == TouchPhase::Down) {
        for (size_t i = 0; i < _buttonBounds.size(); ++i) {
            if (_buttonBounds[i].Contains(position)) {
                _finger = touch.finger;
                _pressedButton = i;
                _paint();
            }
        }
        return true;
    }
    // An empty `_finger` differs from every finger too, so a release without a press on a button
    // also ends up here.
    if (_finger != touch.finger) {
        // It may have come down before the box opened, and its control is waiting for the release.
        return false;
    }
    if (touch.phase == TouchPhase::Up) {
        _finger.reset();
        // Sliding off the button before the release leaves the box open.
        if (_buttonBounds[_pressedButton].Contains(position)) {
            _isConfirmed = _pressedButton == 0;
        }
        _paint();
    }
    return true;
}

void Dialog::_paint() {
    using look::scaled;
    Bitmap layer = Screen::createLayer();
    Painter painter(layer);
    Rectangle const screen = look::screenBounds();
    painter.fillRectangle(screen, look::shade);

    TextStyle const titleStyle{.size = scaled(38), .color = look::text, .isBold = true};
    TextStyle const textStyle{.size = scaled(30), .color = look::dimText};
    TextStyle const buttonStyle{
        .size = scaled(32), .horizontal = HorizontalAlignment::Center, .isBold = true};
    int const margin = scaled(36);
    int const width = scaled(560);
    int const buttonHeight = scaled(84);
    int const titleHeight = painter.textHeight(width, _title, titleStyle);
    int const textHeight = painter.textHeight(width, _text, textStyle);
    int const height = titleHeight + margin / 2 + textHeight + margin + buttonHeight;
    Rectangle const content{(screen.width - width) / 2, (screen.height - height) / 2, width, height};

    painter.fillRoundRectangle(content.Inflated(margin, margin), look::corner(), look::surface);
    painter.drawText({content.x, content.y, width, titleHeight}, _title, titleStyle);
    painter.drawText({content.x, content.y + titleHeight + margin / 2, width, textHeight}, _text, textStyle);

    int const gap = margin / 2;
    // Adds one gap to the width because the last button has none behind it. Before scaling, two
    // buttons in 560 with a gap of 18 get a stride of 289 and a width of 271, so the second ends
    // at 289 + 271 = 560.
    int const stride = (width + gap) / static_cast<int>(_buttons.size());
    Rectangle button{content.x, content.y + height - buttonHeight, stride - gap, buttonHeight};
    _buttonBounds.clear();
    for (size_t i = 0; i < _buttons.size(); ++i, button.x += stride) {
        Color const color = i == 0 ? look::accent : look::raised;
        painter.fillRoundRectangle(button, look::corner(),
                                   _finger && _pressedButton == i ? look::pressed(color) : color);
        painter.drawText(button, _buttons[i], buttonStyle);
        _buttonBounds.push_back(button);
    }
    Screen::instance().setDialog(layer);
}

} // namespace platform
