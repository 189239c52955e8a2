#pragma once

#include "game/dmenu/Painting.h"

namespace swf {

class FlashInstance;

/// How the debug view shows a movie: its backdrop, its size and the status of its timelines.
class MoviePreview {
public:
    enum class Background { Black, Grey, Checkerboard };
    enum class Info { None, OverTheMovie, OnBlack };

    /// Each goes on to its next setting, and from the last to the first.
    void switchBackground() { _background = Background((int(_background) + 1) % 3); }
    void switchInfo() { _info = Info((int(_info) + 1) % 3); }
    void switchScale() { _fitsScreen = !_fitsScreen; }

    /// Covers the screen. `instance` may be null.
    void render(FlashInstance* instance) const;

    /// A controller's path, or "<root movie>".
    static char const* getDisplayName(char const* path);

private:
    void _drawBackground() const;
    void _drawMovie(FlashInstance& instance) const;
    void _drawInfo(FlashInstance const& instance) const;

    bool _fitsScreen = true;
    Info _info = Info::None;
    Background _background = Background::Grey;
    dmenu::MenuFont _font{nullptr, 0.75f};
};

} // namespace swf
