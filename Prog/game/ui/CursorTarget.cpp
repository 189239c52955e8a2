#include "game/ui/CursorTarget.h"

#include "game/ui/InputCursor.h"

namespace ui {

bool CursorTarget::Rectangle::contains(math::Vector2 const& point) const {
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
    bool const isTouching = cursor.lowLevel().isActive();
    if (cursor.pressed && isOver(cursor)) {
        _wasPressedInside = true;
    } else if (!isTouching) {
        _wasPressedInside = false;
    }

    _wasDragging = _isDragging;
    if (_wasDragging) {
        _isDragging = isTouching;
    } else if (_wasPressedInside && !cursor.pressed && cursor.moved) {
        _isDragging = true;
        _dragStart = cursor.previousPosition;
    }
}

bool CursorTarget::isOver(InputCursor const& cursor) const {
    return _rectangle ? _rectangle->contains(cursor.position) : _matches(cursor.hit);
}

bool CursorTarget::wasOver(InputCursor const& cursor) const {
    return _rectangle ? _rectangle->contains(cursor.previousPosition) : _matches(cursor.previousHit);
}

bool CursorTarget::isLeft(InputCursor const& cursor) const {
    bool const isLifted = cursor.position == InputCursorLowLevel::invalidCursorPosition;
    return wasOver(cursor) && !isOver(cursor) && !(_rectangle && isLifted);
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
    return _matches(cursor.pressTarget) ? cursor.dragDelta : math::v2Zero;
}

} // namespace ui
