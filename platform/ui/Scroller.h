#pragma once

#include "platform/host/InputEvent.h"

#include <algorithm>

namespace platform {

/// Follows a finger that drags tall content up and down.
class Scroller {
public:
    /// `overflow` is how much taller the content is than its view.
    void follow(TouchPhase phase, int y, int overflow) {
        if (phase == TouchPhase::Down) {
            _grip = _offset + y;
        }
        _offset = std::clamp(_grip - y, 0, std::max(overflow, 0));
    }

    /// How much of the content is above the view.
    int offset() const { return _offset; }

private:
    int _offset = 0;
    /// Where the finger holds the content.
    int _grip = 0;
};

} // namespace platform
