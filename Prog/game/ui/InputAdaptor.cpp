/*
 * Turns the state of keys, swipes and the cursor into calls of one handler's processInput. Two
 * routes walk the same list of codes: the key route asks the swipe detector and then the input
 * map, and sends a value; the cursor route updates the target's drag, asks about each code, and
 * sends an x and y. The handler may go away during a call, so both routes check it before each
 * step.
 */
#include "game/ui/InputAdaptor.h"

#include "cstl/Saturate.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/ui/InputCursor.h"
#include "game/ui/InputHandler.h"
#include "game/ui/InputMap.h"

namespace ui {
namespace {

/// In pixels.
constexpr float minDrag = 0.001f;

/// The x and y that a cursor code comes with; empty when it doesn't come.
using CursorValue = std::optional<math::Vector2>;

// The value is worked out even when nothing happens, so it must be possible to compute then too.
CursorValue when(bool happens, math::Vector2 const& value = math::v2Zero) {
    return happens ? CursorValue(value) : std::nullopt;
}

/// The drag along either axis is reported in x.
CursorValue dragAlong(float math::Vector2::*axis, math::Vector2 const& pixels) {
    // The threshold is in pixels, the result in UCS. With a drag of (0, 12), the x code stays
    // silent and the y code sends the converted 12 as its x.
    return when(std::abs(pixels.*axis) > minDrag, {ap::screenToUCS(pixels).*axis, 0});
}

CursorValue readCursor(int code, CursorTarget const& target, InputCursor const& cursor) {
    switch (code) {
    case InputCode_CursorEnter:
        return when(target.isEntered(cursor), cursor.lowLevel().getPosition());
    case InputCode_CursorLeave:
        return when(target.isLeft(cursor));
    case InputCode_CursorDown:
        return when(target.isPressed(cursor), cursor.lowLevel().getPosition());
    case InputCode_CursorUp:
        return when(target.isReleased(cursor), cursor.lowLevel().getPosition());
    case InputCode_CursorWheelUp:
        // Wheel codes don't ask the target: they come wherever the cursor is.
        return when(cursor.wheelUp);
    case InputCode_CursorWheelDown:
        return when(cursor.wheelDown);
    case InputCode_CursorDragX:
        return dragAlong(&math::Vector2::x, target.dragDelta(cursor));
    case InputCode_CursorDragY:
        return dragAlong(&math::Vector2::y, target.dragDelta(cursor));
    case InputCode_CursorDragEnter:
        return when(target.isDragEntered(cursor));
    case InputCode_CursorDragLeave:
        return when(target.isDragLeft(cursor), ap::screenToUCS(target.dragEndVelocity(cursor)));
    default:
        return std::nullopt;
    }
}

bool isSwiped(int code, ISwipeDetector const& detector) {
    return (code == InputCode_CursorSwipeLeft && detector.isSwipeLeft()) ||
           (code == InputCode_CursorSwipeRight && detector.isSwipeRight()) ||
           (code == InputCode_CursorSwipeUp && detector.isSwipeUp()) ||
           (code == InputCode_CursorSwipeDown && detector.isSwipeDown());
}

} // namespace

InputAdaptor::InputAdaptor(InputHandler& handler) : _handler(&handler) {
    // Starts with every code below InputCode_Count, so a handler is offered them all until some
    // are removed.
    for (int code = 0; code < InputCode_Count; ++code) {
        _codes.push_back(code);
    }
}

void InputAdaptor::_deleteIfUnused() {
    // The adaptor goes only when it has no handler and neither route lists it. Callers must not
    // touch it afterwards.
    if (!_handler && !_links[KeyRoute].isListed && !_links[CursorRoute].isListed) {
        delete this;
    }
}

void InputAdaptor::addInputCode(int code) {
    if (std::ranges::find(_codes, code) == _codes.end()) {
        _codes.push_back(code);
    }
}

void InputAdaptor::delInputCode(int code) {
    if (int* const found = std::ranges::find(_codes, code); found != _codes.end()) {
        // May move another code into the gap, so nothing can rely on the order of the codes.
        _codes.eraseUnordered(found);
    }
}

void InputAdaptor::addFlashInstanceCharacterHandler(swf::FlashInstance* instance, char const* name) {
    if (_target.hasCharacterName()) {
        // Only a report: the new character still replaces the old one.
        OVS_LOG_ERROR("InputAdaptor") << "Character handler was registered twice!";
    }
    _target.setCharacter(instance, name);
}

void InputAdaptor::setCursorRect(float left, float top, float right, float bottom) {
    math::Vector2 const first = ap::UCSToScreen({left, top});
    math::Vector2 const last = ap::UCSToScreen({right, bottom});
    auto const whole = cstl::saturate<int, float>;
    _target.setRectangle({{whole(first.x), whole(first.y), whole(last.x), whole(last.y)}});
}

// Both walk by index, because the handler may change the list.

void InputAdaptor::_dispatchKeys(InputMap const& map, InputCursor const& cursor) {
    for (uint32_t index = 0; index < _codes.size() && isValid(); ++index) {
        int const code = _codes[index];
        // A swipe is sent as 0 without asking the map, so 0 must differ from noInput.
        int const value = isSwiped(code, cursor.swipeDetector()) ? 0 : map.readInput(code, _device, _state);
        if (value != noInput) {
            _handler->processInput(code, value, 0, 0);
        }
    }
}

void InputAdaptor::_dispatchCursor(InputCursor const& cursor) {
    if (isValidCursor()) {
        // Done before the loop and whatever codes are listed, since a rectangle's drag is found by
        // comparing two frames.
        _target.trackDrag(cursor);
    }
    for (uint32_t index = 0; index < _codes.size() && isValidCursor(); ++index) {
        if (CursorValue const value = readCursor(_codes[index], _target, cursor)) {
            _handler->processInput(_codes[index], 0, value->x, value->y);
        }
    }
}

} // namespace ui
