/*
 * Builds the menu items that choose a frame and carries out their commands. Each item sends its
 * command text back to `onCommand`, which works out the new frame, shows it and tells the handler.
 * `setController` fills the list with the named frames and starts again at the first one.
 */
#include "game/swfview/FrameSelector.h"

#include "swf/MovieController.h"

#include <algorithm>
#include <string_view>

namespace swf {
namespace {

using dmenu::DebugMenuCommand;
using dmenu::formatText;

struct Step {
    char const* label;
    char const* command;
    int frames;
};

constexpr Step steps[] = {
    {"<--", "cmd:jumpback", -5},
    {"<", "cmd:stepback", -1},
    {">", "cmd:stepforward", 1},
    {"-->", "cmd:jumpforward", 5},
};

constexpr std::string_view labelCommand = "cmd:label:";

} // namespace

FrameSelectorImpl::FrameSelectorImpl(dmenu::DebugMenu* menu, FrameSelectorHandler* handler)
    : _handler(handler) {
    // Runs once for each direction, so that the list lands between the backward and the forward
    // items.
    auto const addSteps = [&](bool forward) {
        for (Step const& step : steps) {
            if ((step.frames > 0) == forward) {
                menu->add<DebugMenuCommand>(step.label, nullptr, step.command, this);
            }
        }
    };
    addSteps(false);
    _frameList = menu->add<dmenu::DropDownMenu>();
    addSteps(true);
}

void FrameSelectorImpl::setFrame(int frame) {
    _frame = frame;
    // Frames count from 0 but are shown from 1: frame 0 of 10 reads "1 / 10".
    _frameList->setCurrentText(formatText("%d / %d", frame + 1, _frameCount()).c_str());
}

void FrameSelectorImpl::setController(MovieController* controller) {
    _frameList->clear();
    _controller = controller;
    if (!controller) {
        return;
    }
    for (int frame = 0; frame < _frameCount(); ++frame) {
        if (char const* const name = controller->getFrameName(frame)) {
            _frameList->addOption(new DebugMenuCommand(formatText("%d : %s", frame + 1, name).c_str(),
                                                       nullptr, formatText("cmd:label:%s", name).c_str(),
                                                       this));
        }
    }
    setFrame(0);
}

void FrameSelectorImpl::onCommand(char const* text) {
    std::string_view const command = text;
    int frame = _frame;
    for (Step const& step : steps) {
        // No step's command begins with another's, so at most one of them adds its frames.
        frame += command.starts_with(step.command) ? step.frames : 0;
    }
    if (command.starts_with(labelCommand)) {
        frame = _controller ? _controller->getFrameByLabel(text + labelCommand.size()) : -1;
    }
    // The lower bound must come last: without a controller the last frame is -2, and the result is
    // still 0. `std::clamp` doesn't allow such crossed bounds. With 10 frames, a jump forward from
    // 8 gives 13 and ends at 9.
    frame = std::max(std::min(frame, getLastFrame()), 0);
    if (frame != _frame) {
        setFrame(frame);
        _handler->onFrameSelected(this);
    }
}

int FrameSelectorImpl::_frameCount() const {
    return _controller ? static_cast<int>(_controller->numFrames()) : -1;
}

} // namespace swf
