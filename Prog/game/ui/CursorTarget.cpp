/*
 * Answers what the cursor did this frame to a rectangle or to a movie's characters; a rectangle,
 * once set, wins. Characters are judged from the cursor's present and previous hits alone, while a
 * rectangle keeps its own record of the drag, which trackDrag brings up to date.
 */
#include "game/ui/CursorTarget.h"

#include "game/ui/InputCursor.h"

namespace ui {

bool CursorTarget::Rectangle::contains(math::Vector2 const& point) const {
    // Edges count, so 10 to 20 holds both 10 and 20. The invalid position is never inside,
    // wherever the rectangle lies.
    return point != InputCursorLowLevel::invalidCursorPosition && point.x >= static_cast<float>(left) &&
           point.x <= static_cast<float>(right) && point.y >= static_cast<float>(top) &&
           point.y <= static_cast<float>(bottom);
}

void CursorTarget::setCharacter(swf::FlashInstance* instance, char const* namePart) {
    _instance = instance;
    _characterName = namePart;
}

bool CursorTarget::_matches(MovieHit const& hit) const {
    return hit.matches(_instance.get(), _characterName.data());
}

void CursorTarget::trackDrag(InputCursor const& cursor) {
    if (!_rectangle) {
        return;
    }
    _wasDragging = _isDragging;
    // A change of finger ends the drag. The velocity is the old finger's last one, and the new
    // finger is taken only if it was pressed inside.
    if (cursor.finger != _finger) {
        _isDragging = false;
        _endVelocity = cursor.previousFinger == _finger ? cursor.previousVelocity : math::v2Zero;
        _finger = isPressed(cursor) ? cursor.finger : inp::noFinger;
    } else if (!_isDragging && cursor.movement != math::v2Zero) {
        _isDragging = true;
        // Starts from where the finger was before it moved: going from 100 to 103, the first delta
        // is already 3.
        _dragStart = cursor.previousPosition;
    }
}

bool CursorTarget::_isOver(InputCursor const& cursor) const {
    return _rectangle ? _rectangle->contains(cursor.position) : _matches(cursor.hit);
}

bool CursorTarget::_wasOver(InputCursor const& cursor) const {
    return _rectangle ? _rectangle->contains(cursor.previousPosition) : _matches(cursor.previousHit);
}

bool CursorTarget::isPressed(InputCursor const& cursor) const {
    bool const isPressedHere =
        _rectangle ? _rectangle->contains(cursor.pressPosition) : _matches(cursor.pressTarget);
    // Pressing elsewhere and sliding in doesn't count.
    return cursor.pressed && isPressedHere && _isOver(cursor);
}

bool CursorTarget::isReleased(InputCursor const& cursor) const {
    // What lay under another finger before doesn't count.
    return cursor.released && _isOver(cursor) &&
           (cursor.isFollowing() ? _wasOver(cursor) : isPressed(cursor));
}

bool CursorTarget::isDragEntered(InputCursor const& cursor) const {
    return _rectangle ? _isDragging && !_wasDragging
                      : _matches(cursor.pressTarget) && !_matches(cursor.previousPressTarget);
}

bool CursorTarget::isDragLeft(InputCursor const& cursor) const {
    return _rectangle ? _wasDragging && !_isDragging
                      : _matches(cursor.previousPressTarget) && !_matches(cursor.pressTarget);
}

math::Vector2 CursorTarget::dragDelta(InputCursor const& cursor) const {
    if (_rectangle) {
        return _isDragging ? cursor.position - _dragStart : math::v2Zero;
    }
    return _matches(cursor.pressTarget) ? cursor.movement : math::v2Zero;
}

math::Vector2 CursorTarget::dragEndVelocity(InputCursor const& cursor) const {
    if (_rectangle) {
        // trackDrag has set it by the frame in which isDragLeft is true.
        return _endVelocity;
    }
    return cursor.released ? cursor.velocity : math::v2Zero;
}

} // namespace ui
