#pragma once

#include "cstl/StringDC.h"
#include "cstl/WeakHandle.h"
#include "game/inp/Finger.h"
#include "math/Vector.h"

#include <optional>

namespace swf {
class FlashInstance;
}

namespace ui {

class InputCursor;
struct MovieHit;

/// What a cursor handler watches: a rectangle or, while it has none, characters of a movie.
class CursorTarget {
public:
    /// In viewport pixels, with all edges.
    struct Rectangle {
        bool contains(math::Vector2 const& point) const;

        int left;
        int top;
        int right;
        int bottom;
    };

    void setRectangle(std::optional<Rectangle> const& rectangle) { _rectangle = rectangle; }
    /// Those of the instance whose names contain `namePart`.
    void setCharacter(swf::FlashInstance* instance, char const* namePart);
    bool hasCharacterName() const { return _characterName.data() != nullptr; }

    /// Once a frame, before the questions.
    void trackDrag(InputCursor const& cursor);

    bool isEntered(InputCursor const& cursor) const { return _isOver(cursor) && !_wasOver(cursor); }
    /// A finger that lifts leaves a character, but not a rectangle.
    bool isLeft(InputCursor const& cursor) const { return _wasOver(cursor) && !_isOver(cursor); }
    bool isPressed(InputCursor const& cursor) const;
    bool isReleased(InputCursor const& cursor) const;

    /// A character's drag lasts from the press to the release. A rectangle's begins with the first movement,
    /// and ends when the finger has gone.
    bool isDragEntered(InputCursor const& cursor) const;
    bool isDragLeft(InputCursor const& cursor) const;
    /// In pixels: for a character since the last frame, for a rectangle since the drag began. Zero outside
    /// one.
    math::Vector2 dragDelta(InputCursor const& cursor) const;
    /// How fast the finger was when it lifted, in pixels a second. Zero if that was longer ago, while the
    /// handler wasn't served.
    math::Vector2 dragEndVelocity(InputCursor const& cursor) const;

private:
    bool _isOver(InputCursor const& cursor) const;
    bool _wasOver(InputCursor const& cursor) const;
    bool _matches(MovieHit const& hit) const;

    cstl::WeakPtr<swf::FlashInstance> _instance;
    cstl::StringDC<char> _characterName;

    std::optional<Rectangle> _rectangle;
    /// The one that was pressed inside the rectangle.
    inp::Finger _finger = inp::noFinger;
    bool _isDragging = false;
    bool _wasDragging = false;
    math::Vector2 _dragStart = math::v2Zero;
    math::Vector2 _endVelocity = math::v2Zero;
};

} // namespace ui
