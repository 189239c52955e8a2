/*
 * Routes input to the control it is meant for, and paints the frame and the popups into one layer.
 * A press chooses its target once, through `_topPopup` and `_touchTarget`; `_fingers` then keeps
 * that choice until the release, unless `forget` or `_startScrolling` hands the finger on. The
 * lists and `_keypadOwner` hold bare pointers, so `forget` has to run before a control goes away.
 * Changes only set a flag, and the next `repaintIfChanged` does the painting.
 */
#include "platform/ui/Scene.h"

#include "platform/controls/EditField.h"
#include "platform/controls/Frame.h"
#include "platform/host/Dialog.h"
#include "platform/host/Screen.h"
#include "platform/system/SystemTime.h"
#include "platform/ui/Look.h"
#include "platform/ui/Window.h"

#include <ranges>
#include <utility>

namespace platform {

using namespace Tizen::Ui;

Scene& Scene::instance() {
    static Scene scene;
    return scene;
}

void Scene::setFrame(Controls::Frame* frame) {
    // The new frame is in place before the old one is terminated, so code that runs during the
    // termination already finds the new one here.
    if (Control* const previous = std::exchange(_frame, frame)) {
        forget(*previous);
        previous->_terminateTree();
    }
    if (frame) {
        frame->_initializeTree();
    }
    markChanged();
}

void Scene::raisePopup(Window& popup) {
    // Removing it first keeps a popup in the list once only, and moves one that is raised again to
    // the top.
    std::erase(_popups, &popup);
    _popups.push_back(&popup);
    popup._initializeTree();
    markChanged();
}

void Scene::closePopup(Control& popup) {
    forget(popup);
    popup._terminateTree();
}

void Scene::forget(Control& control) {
    std::erase(_popups, &control);
    // A finger on a control deep inside goes straight to the parent of the one that leaves, since
    // everything between them leaves too.
    for (Finger& finger : _fingers) {
        if (finger.control->_isInside(control)) {
            finger.control = control._parent;
            finger.isInherited = true;
        }
    }
    // Without a parent there is nobody to inherit the finger. It must be dropped here, because the
    // other methods dereference `control` unchecked.
    std::erase_if(_fingers, [](Finger const& finger) { return !finger.control; });
    if (_keypadOwner && _keypadOwner->_isInside(control)) {
        _keypadOwner = nullptr;
    }
    markChanged();
}

void Scene::repaintIfChanged() {
    if (!_isChanged) {
        return;
    }
    // A game's frame is empty nearly all the time, and then there is nothing to lay over its picture.
    bool const isEmpty = !_topPopup() && (!_frame || static_cast<Control*>(_frame)->_children().empty());
    if (isEmpty) {
        _layer = {};
    } else {
        if (_layer.IsEmpty()) {
            _layer = Screen::createLayer();
        }
        Painter painter(_layer);
        painter.clear();
        if (_frame && _frame->GetShowState()) {
            _frame->_paintTree(painter, _frame->GetPosition());
        }
        // Each shown popup lays its own shade first, so with two of them the lower one is dimmed
        // as well, and the frame twice. The index stays usable if a popup is raised during the
        // painting.
        for (size_t i = 0; i < _popups.size(); ++i) {
            if (Window* const popup = _popups[i]; popup->GetShowState()) {
                painter.fillRectangle(look::screenBounds(), look::shade);
                popup->_paintTree(painter, popup->GetPosition());
            }
        }
    }
    // Only now: children are painted after their container's OnDraw, so what that changed in them is on show.
    _isChanged = false;
    Screen::instance().swapControls(_layer);
}

void Scene::touch(event::Touch const& touch) {
    Point const position = look::toLayout(touch.position);
    // A finger is known only if its press found a target. Moves and releases of others are ignored
    // until they press again.
    auto const found = std::ranges::find(_fingers, touch.finger, &Finger::id);
    if (found == _fingers.end()) {
        if (touch.phase == TouchPhase::Down) {
            _beginTouch(touch.finger, position);
        }
    } else if (touch.phase == TouchPhase::Up) {
        // Copied and removed before anyone hears of the release: a listener may remove controls,
        // and `forget` then changes `_fingers`, which would invalidate `found`.
        Finger const finger = *found;
        _fingers.erase(found);
        _sendTouch(finger, TouchPhase::Up, position);
    } else {
        // This may replace the finger's control, so the move that follows already goes to the
        // scrolling container.
        _startScrolling(*found, position);
        _sendTouch(*found, TouchPhase::Move, position);
    }
}

void Scene::pressKey(KeyCode key) {
    Control* const popup = _topPopup();
    Control* const form = _frame ? _frame->GetCurrentForm() : nullptr;
    // Chosen once for both rounds, so the release reaches the same controls as the press even if a
    // press listener opens a popup.
    Control* const receivers[] = {popup ? popup : form, popup ? nullptr : _frame};
    for (Control* const receiver : receivers) {
        if (receiver) {
            receiver->_keyListeners.notify(&IKeyEventListener::OnKeyPressed, *receiver, key);
        }
    }
    for (Control* const receiver : receivers) {
        if (receiver) {
            receiver->_keyListeners.notify(&IKeyEventListener::OnKeyReleased, *receiver, key);
            receiver->_onKeyReleased(key);
        }
    }
}

void Scene::type(std::string const& utf8) {
    if (_keypadOwner) {
        _keypadOwner->_type(utf8);
    }
}

void Scene::pressActionKey() {
    if (_keypadOwner) {
        _keypadOwner->_pressActionKey();
    }
}

// The last one raised that is shown. Hidden popups stay in the list and are passed over.
Window* Scene::_topPopup() const {
    auto const shown = std::find_if(_popups.rbegin(), _popups.rend(), std::mem_fn(&Window::GetShowState));
    return shown == _popups.rend() ? nullptr : *shown;
}

// Finds the innermost control under `position`, which is relative to `control`. A child's part
// outside its container cannot be hit, because the container is tested first. A control that
// neither uses touches nor has listeners yields null, so the search goes on with the siblings
// before it and then the container.
Control* Scene::_touchTarget(Control& control, Point position) {
    if (!control._area().Contains(position)) {
        return nullptr;
    }
    // Backwards, so that the later of two overlapping children wins.
    for (auto const& child : control._children() | std::views::reverse) {
        // With an origin of (0, 10) and a child at (20, 20), the point (50, 40) becomes (30, 10)
        // in the child.
        Point const inChild = position - control._originOf(*child) - child->GetPosition();
        if (Control* const target = control._shows(*child) ? _touchTarget(*child, inChild) : nullptr) {
            return target;
        }
    }
    return control._usesTouches() || !control._touchListeners.isEmpty() ? &control : nullptr;
}

void Scene::_beginTouch(unsigned id, Point position) {
    Window* const popup = _topPopup();
    // The popup is told, but no finger is recorded, so the rest of this touch is ignored and
    // nothing behind the popup hears of it.
    if (popup && !popup->GetBounds().Contains(position)) {
        popup->_onTouchOutside();
        return;
    }
    Control* const root = popup ? static_cast<Control*>(popup) : _frame;
    Control* const target = root ? _touchTarget(*root, position - root->GetPosition()) : nullptr;
    if (!target) {
        return;
    }
    // A further finger on a control that takes one at a time is not recorded either, so its moves
    // and release go unheard.
    if (target->_isMultipoint || std::ranges::find(_fingers, target, &Finger::control) == _fingers.end()) {
        _fingers.push_back({id, target, position});
        _sendTouch(_fingers.back(), TouchPhase::Down, position);
    }
}

// Hands a vertical drag to the nearest container that scrolls, so a list can be dragged by a
// button in it. Sideways movement does not count. A control that keeps drags or has touch
// listeners holds on to its finger.
void Scene::_startScrolling(Finger& finger, Point position) {
    Control& held = *finger.control;
    bool const hasMoved = std::abs(position.y - finger.start.y) > Control::_tapSlack();
    if (!hasMoved || held._keepsDrags() || !held._touchListeners.isEmpty()) {
        return;
    }
    for (Control* container = held._parent; container; container = container->_parent) {
        if (container->_scrolls()) {
            held._onTouchLost();
            finger.control = container;
            // The container gets a press where the finger first came down, not where it is now, so
            // the distance covered before the slack was exceeded still scrolls.
            container->_onTouch(TouchPhase::Down, finger.start - container->_screenPosition());
            return;
        }
    }
}

// Takes the finger by value, because a listener may remove controls and so alter `_fingers`.
// Listeners hear first, even when the control is out of reach; then the control acts, or gives up
// the touch.
void Scene::_sendTouch(Finger finger, TouchPhase phase, Point position) {
    Control& control = *finger.control;
    Point const inControl = position - control._screenPosition();
    auto const method = phase == TouchPhase::Down   ? &ITouchEventListener::OnTouchPressed
                        : phase == TouchPhase::Move ? &ITouchEventListener::OnTouchMoved
                                                    : &ITouchEventListener::OnTouchReleased;
    TouchEventInfo const info(finger.id, Tizen::System::SystemTime::GetTicks());
    control._touchListeners.notify(method, control, inControl, info);
    if (finger.isInherited) {
        return;
    }
    if (_isInReach(control)) {
        control._onTouch(phase, inControl);
    } else {
        control._onTouchLost();
    }
}

bool Scene::_isInReach(Control const& control) const {
    Window const* const popup = _topPopup();
    // A message box covers everything; a popup covers whatever is not inside it.
    bool const isCovered = Dialog::current() || (popup && !control._isInside(*popup));
    return control._isShown && !control._isHiddenByContainer() && !isCovered;
}

} // namespace platform
