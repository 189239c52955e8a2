/*
 * Puts up the debug menu bars, plays the chosen movie and turns each menu entry's text command
 * into an action. Refreshing fills the movie list, showing a movie fills the lists of its
 * timelines and labels, and choosing a timeline attaches the frame selectors to it. The controller
 * and the highlighted label point into the preview, so they are dropped before it is freed. The
 * lock is taken again by the thread that holds it, as when OnTimer reaches reset through a
 * refresh.
 */
#include "game/swfview/SwfDebugView.h"

#include "game/dmenu/DebugMenuBuilder.h"
#include "game/inp/Manager.h"
#include "game/inp/events/EdgeEvents.h"
#include "game/inp/events/KeyEvents.h"
#include "game/inp/events/LogicEvents.h"
#include "ovs/Path.h"
#include "rend/FastHUDRenderer.h"
#include "swf/FlashInstance.h"
#include "swf/FlashManager.h"

#include <algorithm>
#include <cstdio>

namespace swf {
namespace {

using dmenu::DebugMenuSeparator;
using dmenu::DropDownMenu;
using dmenu::formatText;

constexpr float keyInterval = 0.3f;
constexpr float keyDelay = 0.2f;
constexpr size_t eventCapacity = 16;

/// Bars and lists wrap this many pixels before the edge of the screen.
constexpr int wrapMargin = 50;
constexpr float playSpeeds[] = {0.1f, 0.5f, 1.0f, 1.5f, 2.0f};
// Index of 1.0 in the table above, the speed that _playSpeed starts with; a slower speed added to
// the table shifts it.
constexpr size_t normalSpeedIndex = 2;
constexpr int lastFrame = -1;

/// What follows the prefix in a terminated text; null when it starts otherwise.
char const* argumentOf(std::string_view command, std::string_view prefix) {
    // The pointer is a terminated text only because the view spans one to its end. "cmd:swf:menu"
    // with "cmd:swf:" gives "menu"; the bare prefix gives an empty text, not null, so it still
    // counts as a match.
    return command.starts_with(prefix) ? command.data() + prefix.size() : nullptr;
}

void chooseFirstOption(DropDownMenu const& list) {
    if (!list.getOptions().empty()) {
        list.getOptions().front()->activate();
    }
}

} // namespace

SwfDebugView::SwfDebugView()
    : _keyboard(keyInterval, keyDelay), _keys(inp::Manager::instance(), eventCapacity) {
    inp::EVENT* const key = inp::createKeyEvent(_keys, toggleKey);
    inp::EVENT* const modifier = inp::createKeyEvent(_keys, toggleModifierKey);
    // One signal when both keys come to be down, so that holding them doesn't flip the view at
    // every update.
    _toggle = new inp::EVENT_SINGLE_FRONT(&_keys, new inp::EVENT_AND(&_keys, key, modifier));

    _buildMainBar();
    _buildRangeBar();
    // Sits right below the main bar, whose height is known only once it has been filled and its
    // wrap length set.
    addMenu(_rangeBar, {0, _mainBar->getSize().y});
    addMenu(_mainBar, {0, 0});
    _mainBar->open();
}

SwfDebugView::~SwfDebugView() {
    // The preview is destroyed before the selectors, so they must let go of its timelines here.
    reset();
}

void SwfDebugView::_buildMainBar() {
    dmenu::DebugMenu& bar = *(_mainBar = new dmenu::DebugMenu(dmenu::Axis::Bar));
    _addCommand(bar, "Refresh", "cmd:refresh");
    bar.add<DebugMenuSeparator>();
    _movieList = bar.add<DropDownMenu>();
    _controllerList = bar.add<DropDownMenu>();
    _hierarchy = bar.add<dmenu::DebugSubMenu>(dmenu::Axis::Column, "Movies hierarchy");
    _textList = bar.add<DropDownMenu>();
    bar.add<DebugMenuSeparator>();
    _addCommand(bar, "Background", "cmd:backgr");
    _addCommand(bar, "Scale", "cmd:scale");
    _addCommand(bar, "Info", "cmd:info");
    bar.add<DebugMenuSeparator>();
    _addCommand(bar, "Play", "cmd:play");
    _addCommand(bar, "Loop", "cmd:loop");
    _addCommand(bar, "Loop frame", "cmd:pause");
    _addCommand(bar, "Stop", "cmd:stop");
    _addCommand(bar, "Stop all", "cmd:stopall");
    _addCommand(bar, "Range", "cmd:range", "V");
    DropDownMenu& speedList = *bar.add<DropDownMenu>();
    for (float const speed : playSpeeds) {
        _addOption(speedList, formatText("%2.1fx", speed).c_str(), formatText("cmd:speed:%f", speed));
    }
    // Works since the loop added one option for each speed, in the table's order. The selectors
    // and the range bar don't exist yet, so the command must not touch them.
    speedList.getOptions()[normalSpeedIndex]->activate();
    bar.add<DebugMenuSeparator>();
    _frameSelector.emplace(&bar, this);

    math::Vector2 const screen = dmenu::getScreenSize();
    bar.setWrapLength(static_cast<int>(screen.x) - wrapMargin);
    for (dmenu::DebugMenu* const list :
         std::initializer_list<dmenu::DebugMenu*>{_movieList, _controllerList, _hierarchy, _textList}) {
        list->setWrapLength(static_cast<int>(screen.y) - wrapMargin);
    }
}

void SwfDebugView::_buildRangeBar() {
    dmenu::DebugMenu& bar = *(_rangeBar = new dmenu::DebugMenu(dmenu::Axis::Bar));
    _addCommand(bar, "Reset", "cmd:resetloop");
    bar.add<DebugMenuSeparator>();
    _rangeStart.emplace(&bar, this);
    bar.add<DebugMenuSeparator>();
    _rangeEnd.emplace(&bar, this);
}

void SwfDebugView::_addCommand(dmenu::DebugMenu& menu, char const* label, char const* command,
                               char const* value) {
    menu.add<dmenu::DebugMenuCommand>(label, value, command, this);
}

void SwfDebugView::_addOption(DropDownMenu& list, char const* label, dmenu::MenuText const& command,
                              char const* value) {
    list.addOption(new dmenu::DebugMenuCommand(label, value, command.c_str(), this));
}

void SwfDebugView::OnTimer(float elapsed) {
    thread::ScopedLock const lock(_lock);
    _keys.update(elapsed);
    if (_toggle->refresh()) {
        _isVisible = !_isVisible;
        if (_isVisible) {
            // Showing the view starts over, as the refresh drops the movie and timeline chosen
            // before. Hiding it keeps them.
            _refreshMovieList();
        }
    }
    if (!_isVisible) {
        return;
    }
    update(elapsed);
    _frameSelector->setFrame(_controller ? static_cast<int>(_controller->currentFrame()) : -1);
    if (_preview) {
        _preview->update(elapsed * _playSpeed);
    }
    _keyboard.poll(elapsed);
    // Comes last, since a command may free the preview and the controller that the steps above
    // use.
    handleInput(_keyboard.getInput(_pointer));
}

void SwfDebugView::render() {
    // The loading screen must not wait for a UI thread that may be loading movies: it skips the view instead.
    if (!_lock.tryLock()) {
        return;
    }
    if (_isVisible) {
        _display.render(_preview.get());
        draw({0, 0});
        // Still under the lock, so that what was queued is drawn before the UI thread can change
        // the movie.
        rend::FastHUDRenderer::instance()->flush();
    }
    // Unlocked by hand: a return added after tryLock must unlock too, or the UI thread would wait
    // forever.
    _lock.unlock();
}

void SwfDebugView::onCommand(char const* text) {
    thread::ScopedLock const lock(_lock);
    // The first that knows the command ends the search. Without a timeline _runPlayback refuses
    // even its own commands; they reach _runSetting, which ignores them.
    if (!_runChoice(text) && !_runPlayback(text)) {
        _runSetting(text);
    }
}

bool SwfDebugView::_runChoice(std::string_view command) {
    if (char const* const name = argumentOf(command, "cmd:swf:")) {
        _showMovie(name);
    } else if (char const* const path = argumentOf(command, "cmd:movie:")) {
        _selectController(_preview ? _preview->getMovieController(path) : nullptr);
    } else if (char const* const label = argumentOf(command, "cmd:text:")) {
        _highlight(_preview ? _preview->getLabelController(label) : nullptr);
    } else if (command == "cmd:cleartext") {
        _highlight(nullptr);
    } else if (command == "cmd:refresh") {
        _refreshMovieList();
    } else {
        return false;
    }
    return true;
}

bool SwfDebugView::_runPlayback(std::string_view command) {
    // The rest relies on this. A controller comes only from the preview, so _preview isn't null
    // either, which stopall needs.
    if (!_controller) {
        return false;
    }
    if (command == "cmd:play") {
        _playRange(false);
    } else if (command == "cmd:loop") {
        _playRange(true);
    } else if (command == "cmd:pause") {
        int const frame = static_cast<int>(_controller->currentFrame());
        _controller->play(frame, frame, true);
        _frameSelector->setFrame(frame);
    } else if (command == "cmd:stop") {
        _controller->stop();
    } else if (command == "cmd:stopall") {
        std::ranges::for_each(_preview->getMovieControllers(), &MovieController::stop);
    } else {
        return false;
    }
    return true;
}

void SwfDebugView::_runSetting(std::string_view command) {
    if (char const* const speed = argumentOf(command, "cmd:speed:")) {
        // Text without a number leaves the speed as it was.
        std::sscanf(speed, "%f", &_playSpeed);
    } else if (command == "cmd:scale") {
        _display.switchScale();
    } else if (command == "cmd:info") {
        _display.switchInfo();
    } else if (command == "cmd:backgr") {
        _display.switchBackground();
    } else if (command == "cmd:range") {
        _switchRangeBar();
    } else if (command == "cmd:resetloop") {
        _resetRange();
    }
}

void SwfDebugView::onFrameSelected(FrameSelector* selector) {
    if (!_controller) {
        return;
    }
    if (selector == &*_frameSelector) {
        // Stopped first, or the next update could carry the timeline on from the chosen frame.
        _controller->stop();
        _controller->setCurrentFrame(selector->getFrame());
    } else {
        _replay();
    }
}

void SwfDebugView::reset() {
    thread::ScopedLock const lock(_lock);
    _forgetMovie();
    _movieList->clear();
}

void SwfDebugView::_refreshMovieList() {
    FlashManager::instance()->loadAllFlash();
    reset();

    std::vector<std::string_view> files;
    for (MovieFile const& file : FlashManager::instance()->getLoadedFiles()) {
        files.push_back(file.getFileName());
    }
    std::ranges::sort(files);
    for (std::string_view const file : files) {
        std::string_view const name = ovsPathFindFileName(file.data());
        // Without a dot rfind gives npos, the largest size_t, so the minimum is the whole length:
        // "menu.swf" is cut at 4 to "menu", and "menu" keeps its 4 characters.
        int const length = static_cast<int>(std::min(name.rfind('.'), name.size()));
        dmenu::MenuText const label = formatText("%.*s", length, name.data());
        _addOption(*_movieList, label.c_str(), formatText("cmd:swf:%s", label.c_str()), "");
    }
    chooseFirstOption(*_movieList);
}

void SwfDebugView::_showMovie(char const* name) {
    // The name may lie in the text of a movie option, so the movie list must survive this call;
    // only reset clears it.
    _forgetMovie();
    _preview = FlashInstance::create(FlashManager::instance()->loadFlashFile(name));
    if (_preview) {
        _fillControllerList();
        _fillTextList();
    }
}

// The selectors and the highlight let go first, since switching a highlight off writes to a label
// of the preview. Also runs when no movie is shown.
void SwfDebugView::_forgetMovie() {
    _selectController(nullptr);
    _controllerList->clear();
    _hierarchy->clear();
    _textList->clear();
    _highlight(nullptr);
    _preview.reset();
}

void SwfDebugView::_fillControllerList() {
    dmenu::DebugMenuBuilder const tree(_hierarchy, this, "/");
    for (MovieController const& controller : _preview->getMovieControllers()) {
        // A null path can't go through %s. An empty one gives the bare cmd:movie: prefix, which
        // _runChoice looks up as an empty path.
        char const* const path = controller.path() ? controller.path() : "";
        dmenu::MenuText const command = formatText("cmd:movie:%s", path);
        _addOption(*_controllerList, MoviePreview::getDisplayName(path), command, "");
        tree.addCommand(MoviePreview::getDisplayName(path), command.c_str());
    }
    chooseFirstOption(*_controllerList);
}

void SwfDebugView::_fillTextList() {
    _addOption(*_textList, "<none>", "cmd:cleartext");
    // A new movie begins without a highlight. Labels without a name are left out below, as
    // commands find them by name.
    chooseFirstOption(*_textList);
    for (LabelController const& text : _preview->getLabelControllers()) {
        if (char const* const label = text.label()) {
            _addOption(*_textList, label, formatText("cmd:text:%s", label));
        }
    }
}

void SwfDebugView::_selectController(MovieController* controller) {
    _controller = controller;
    for (FrameSelector* const selector : {&*_frameSelector, &*_rangeStart, &*_rangeEnd}) {
        selector->setController(controller);
    }
    char const* const name = controller ? MoviePreview::getDisplayName(controller->path()) : "<none>";
    _controllerList->setCurrentText(name);
    _hierarchy->setText(name, nullptr);
    _hierarchy->close();
}

void SwfDebugView::_highlight(LabelController* label) {
    // The old label goes dark before the new one lights up, so choosing the same one again leaves
    // it lit.
    if (_highlighted) {
        _highlighted->setDebugHighlight(false);
    }
    _highlighted = label;
    if (label) {
        label->setDebugHighlight(true);
    }
}

void SwfDebugView::_switchRangeBar() {
    if (_rangeBar->isOpen()) {
        _rangeBar->close();
        return;
    }
    // The bar is still closed here, so a replay inside runs from 0 to lastFrame, not by the
    // selectors. Closing the bar, in contrast, leaves a playing timeline in its old range.
    _resetRange();
    _rangeBar->open();
    _rangeBar->collapse();
}

void SwfDebugView::_resetRange() {
    _rangeStart->setFrame(0);
    _rangeEnd->setFrame(_rangeEnd->getLastFrame());
    _replay();
}

void SwfDebugView::_playRange(bool cycled) {
    if (_rangeBar->isOpen()) {
        _controller->play(_rangeStart->getFrame(), _rangeEnd->getFrame(), cycled);
    } else {
        _controller->play(0, lastFrame, cycled);
    }
}

void SwfDebugView::_replay() {
    if (_controller && _controller->isPlaying()) {
        int const frame = static_cast<int>(_controller->currentFrame());
        _playRange(_controller->isCycled());
        // Starting to play may move the timeline to the range's beginning, so the frame is put
        // back: at 20, with the range now 10 to 40, it goes on from 20.
        _controller->setCurrentFrame(frame);
    }
}

} // namespace swf
