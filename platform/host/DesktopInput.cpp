/*
 * Turns SDL's events into touches, turns, keys, text and breath, and pushes them to the input
 * queue. `translate` sorts them by type and hands keys, window events and right clicks to their
 * own methods. The left button acts as one finger that follows the mouse, while right clicks plant
 * further fingers that stay down until something lifts them. `_planted` lists these: each entry
 * has had its Down queued and still owes an Up, so whoever removes an entry must queue the Up as
 * well.
 */
#include "platform/host/DesktopInput.h"

#include "platform/host/InputQueue.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

using Tizen::Graphics::Point;
using Tizen::Ui::KeyCode;

// Planted fingers count from 1 to 9, so they can't collide with the mouse's.
constexpr unsigned mouseFinger = 0;
constexpr size_t maxPlantedFingers = 9;
constexpr float degreesPerArrowKey = 5;

void push(InputEvent event) {
    InputQueue::instance().push(std::move(event));
}

/// However quick a click is, a frame comes between its press and its release: a game looks at its fingers
/// only once a frame.
void pushTouch(TouchPhase phase, unsigned finger, Point position) {
    push(event::TurnEnd{});
    push(event::Touch{phase, finger, position});
}

/// SDL lets go of the mouse with the focus. It misses a release outside the window, and would then ignore the
/// next press.
void releaseLeftButton(Uint32 windowId) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (SDL_GetWindowWMInfo(SDL_GetWindowFromID(windowId), &info) && info.subsystem == SDL_SYSWM_X11) {
        XEvent release{};
        release.xbutton.type = ButtonRelease;
        release.xbutton.button = Button1;
        release.xbutton.window = info.info.x11.window;
        // An empty event mask sends it to the client that made the window, which is SDL itself.
        XSendEvent(info.info.x11.display, info.info.x11.window, false, NoEventMask, &release);
        // Waits until the server has handled the request, instead of leaving it in Xlib's buffer.
        XSync(info.info.x11.display, false);
    }
}

/// For the keys that act again while they are held.
std::optional<InputEvent> repeatingKeyEvent(SDL_Keycode key) {
    switch (key) {
    case SDLK_BACKSPACE:
        // SDL's text input brings typed characters but not this key, so it goes in as a backspace
        // character.
        return event::Text{"\b"};
    case SDLK_LEFT:
        return event::Turn{-degreesPerArrowKey, 0};
    case SDLK_RIGHT:
        return event::Turn{degreesPerArrowKey, 0};
    case SDLK_UP:
        return event::Turn{0, degreesPerArrowKey};
    case SDLK_DOWN:
        return event::Turn{0, -degreesPerArrowKey};
    default:
        return std::nullopt;
    }
}

// For the keys that act once per press: the caller drops their repeats.
std::optional<InputEvent> singleKeyEvent(SDL_Keycode key) {
    switch (key) {
    case SDLK_ESCAPE:
        return event::Key{KeyCode::Back};
    case SDLK_F1:
    case SDLK_APPLICATION:
        return event::Key{KeyCode::Menu};
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return event::Enter{};
    default:
        return std::nullopt;
    }
}

} // namespace

void DesktopInput::translate(SDL_Event const& event) {
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        Point const position{event.button.x, event.button.y};
        bool const isDown = event.type == SDL_MOUSEBUTTONDOWN;
        if (event.button.button == SDL_BUTTON_LEFT) {
            // Kept for a focus loss, whose event carries no position.
            _mousePosition = position;
            pushTouch(isDown ? TouchPhase::Down : TouchPhase::Up, mouseFinger, position);
        } else if (event.button.button == SDL_BUTTON_RIGHT && isDown) {
            _plantOrLift(position);
        }
        break;
    }
    case SDL_MOUSEMOTION:
        // A mouse that moves without its button touches nothing, so the motion is dropped.
        if (event.motion.state & SDL_BUTTON_LMASK) {
            _mousePosition = {event.motion.x, event.motion.y};
            push(event::Touch{TouchPhase::Move, mouseFinger, _mousePosition});
        }
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        _translateKey(event.key);
        break;
    case SDL_TEXTINPUT:
        push(event::Text{event.text.text});
        break;
    case SDL_WINDOWEVENT:
        _translateWindowEvent(event.window);
        break;
    case SDL_QUIT:
        push(event::Quit{});
        break;
    }
}

void DesktopInput::_plantOrLift(Point position) {
    auto const near = std::ranges::find_if(_planted, [position](PlantedFinger const& finger) {
        // A click 30 across and 36 down from a finger is about 47 away and lifts it; at 40 and 30
        // it is 50 away, beyond the radius of 48, and plants another.
        return std::hypot(finger.position.x - position.x, finger.position.y - position.y) <= fingerRadius;
    });
    if (near != _planted.end()) {
        // The finger goes up where it was planted, not where the click fell, and before the erase,
        // which invalidates `near`.
        pushTouch(TouchPhase::Up, near->id, near->position);
        _planted.erase(near);
    } else if (_planted.size() < maxPlantedFingers) {
        // Takes the lowest free number: with 1 and 3 planted, the new finger becomes 2. Fewer than
        // nine are planted here, so it never goes past 9.
        unsigned id = mouseFinger + 1;
        while (std::ranges::find(_planted, id, &PlantedFinger::id) != _planted.end()) {
            ++id;
        }
        _planted.push_back({id, position});
        pushTouch(TouchPhase::Down, id, position);
    }
}

void DesktopInput::_liftPlantedFingers() {
    for (PlantedFinger const& finger : _planted) {
        pushTouch(TouchPhase::Up, finger.id, finger.position);
    }
    _planted.clear();
}

void DesktopInput::_translateKey(SDL_KeyboardEvent const& key) {
    bool const isDown = key.state == SDL_PRESSED;
    if (isDown && key.keysym.sym == SDLK_ESCAPE) {
        // The next screen shouldn't begin with fingers that were meant for this one.
        _liftPlantedFingers();
    }
    // Space is passed on at its press and at its release; the keys below act on the press alone.
    if (key.keysym.sym == SDLK_SPACE) {
        push(event::Breath{isDown});
    } else if (auto repeating = repeatingKeyEvent(key.keysym.sym); repeating && isDown) {
        push(std::move(*repeating));
    } else if (auto single = singleKeyEvent(key.keysym.sym); single && isDown && !key.repeat) {
        push(std::move(*single));
    }
}

void DesktopInput::_translateWindowEvent(SDL_WindowEvent const& window) {
    switch (window.event) {
    case SDL_WINDOWEVENT_FOCUS_LOST:
        if (SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) {
            // First, so that it comes before any press that answers the lift.
            releaseLeftButton(window.windowID);
            pushTouch(TouchPhase::Up, mouseFinger, _mousePosition);
        }
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        // Nobody sees them any more, and a note that one holds would go on for as long.
        _liftPlantedFingers();
        push(event::Visibility{false});
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
        push(event::Visibility{true});
        break;
    }
}

} // namespace platform
