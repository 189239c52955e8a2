#pragma once

#include "cstl/Singleton.h"
#include "game/dmenu/DebugMenuFocusGroup.h"
#include "game/dmenu/DebugMenuKeyboard.h"
#include "game/dmenu/Mouse.h"
#include "game/swfview/FrameSelector.h"
#include "game/swfview/MoviePreview.h"
#include "gprj/SceneHandlers.h"
#include "thread/CriticalSection.h"

#include <optional>
#include <string_view>

namespace swf {

class LabelController;

/// A screen on which a developer looks through all the movies: it plays a private copy of one, and steps
/// through any of its timelines. The game doesn't create it, but draws it once it exists; two keys held
/// together then show and hide it. It needs the movie manager and the font library for all its life.
///
/// For the UI thread, except that the loading screen's thread may call `render`.
class SwfDebugView final : public cstl::Singleton<SwfDebugView>,
                           public gmp::HDL_TIMER,
                           public gprj::HDL_MAP_INIT,
                           public dmenu::DebugMenuHandler,
                           public dmenu::DebugMenuFocusGroup,
                           public FrameSelectorHandler {
public:
    static constexpr int toggleKey = 72;
    static constexpr int toggleModifierKey = 3;

    SwfDebugView();
    ~SwfDebugView() override;

    void OnTimer(float elapsed) override;
    /// Covers the screen while the view is visible.
    void render();

    void onCommand(char const* text) override;
    void onFrameSelected(FrameSelector* selector) override;

    /// Forgets the movies and all that was chosen.
    void reset();

    bool isVisible() const { return _isVisible; }
    /// Null while no movie is chosen.
    FlashInstance* getPreview() const { return _preview.get(); }
    /// The timeline that the play commands work on; or null.
    MovieController* getController() const { return _controller; }

private:
    void OnMapStopping() override { reset(); }

    void _buildMainBar();
    void _buildRangeBar();
    void _addCommand(dmenu::DebugMenu& menu, char const* label, char const* command,
                     char const* value = nullptr);
    void _addOption(dmenu::DropDownMenu& list, char const* label, dmenu::MenuText const& command,
                    char const* value = nullptr);

    /// The first two answer whether the command is one of their own.
    bool _runChoice(std::string_view command);
    bool _runPlayback(std::string_view command);
    void _runSetting(std::string_view command);

    void _refreshMovieList();
    void _showMovie(char const* name);
    void _forgetMovie();
    void _fillControllerList();
    void _fillTextList();
    void _selectController(MovieController* controller);
    void _highlight(LabelController* label);

    void _switchRangeBar();
    void _resetRange();
    void _playRange(bool cycled);
    /// Lets a timeline that is playing go on within the present range.
    void _replay();

    /// Keeps `render` out while the menus or the preview change.
    thread::CriticalSection _lock;
    bool _isVisible = false;
    float _playSpeed = 1;
    MoviePreview _display;

    // The focus group owns the bars, and the main bar owns the rest.
    dmenu::DebugMenu* _mainBar = nullptr;
    dmenu::DebugMenu* _rangeBar = nullptr;
    dmenu::DropDownMenu* _movieList = nullptr;
    dmenu::DropDownMenu* _controllerList = nullptr;
    dmenu::DebugSubMenu* _hierarchy = nullptr;
    dmenu::DropDownMenu* _textList = nullptr;

    std::optional<FrameSelectorImpl> _frameSelector;
    std::optional<FrameSelectorImpl> _rangeStart;
    std::optional<FrameSelectorImpl> _rangeEnd;

    std::unique_ptr<FlashInstance> _preview;
    MovieController* _controller = nullptr;
    LabelController* _highlighted = nullptr;

    dmenu::DebugMenuKeyboard _keyboard;
    dmenu::AutoMouse _mouse;
    dmenu::SingleFrontMouse _pointer{&_mouse};
    inp::EVENT_GROUP _keys;
    inp::EVENT* _toggle;
};

} // namespace swf
