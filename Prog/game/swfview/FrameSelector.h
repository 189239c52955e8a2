#pragma once

#include "game/dmenu/DropDownMenu.h"

namespace swf {

class FrameSelector;
class MovieController;

class FrameSelectorHandler {
public:
    virtual ~FrameSelectorHandler() = default;

    /// The user has chosen another frame.
    virtual void onFrameSelected(FrameSelector* selector) = 0;
};

/// Lets the user choose a frame of a timeline.
class FrameSelector {
public:
    virtual ~FrameSelector() = default;

    virtual int getFrame() const = 0;
    /// Doesn't tell the handler.
    virtual void setFrame(int frame) = 0;
    /// Lists the frames that have names, and reads "<frame> / <count>".
    virtual dmenu::DropDownMenu* getFrameList() const = 0;
    /// Null for none. A controller outlives its stay here.
    virtual void setController(MovieController* controller) = 0;
};

/// Five items of a menu: jump and step back, the list of named frames, step and jump forward.
class FrameSelectorImpl final : public FrameSelector, public dmenu::DebugMenuHandler {
public:
    /// The menu owns the items.
    FrameSelectorImpl(dmenu::DebugMenu* menu, FrameSelectorHandler* handler);

    int getFrame() const override { return _frame; }
    void setFrame(int frame) override;
    dmenu::DropDownMenu* getFrameList() const override { return _frameList; }
    void setController(MovieController* controller) override;

    /// -2 without a controller.
    int getLastFrame() const { return _frameCount() - 1; }

    void onCommand(char const* text) override;

private:
    /// -1 without a controller.
    int _frameCount() const;

    int _frame = 1;
    MovieController* _controller = nullptr;
    FrameSelectorHandler* const _handler;
    dmenu::DropDownMenu* _frameList;
};

} // namespace swf
