#pragma once

#include "platform/controls/Panel.h"
#include "platform/ui/Scroller.h"

namespace Tizen::Ui::Controls {

/// A panel whose children may reach below its bottom edge; dragging brings them into view.
class ScrollPanel : public Panel {
private:
    bool _usesTouches() const override { return true; }
    bool _scrolls() const override { return true; }
    void _onTouch(platform::TouchPhase phase, Graphics::Point position) override;
    Graphics::Point _originOf(Control const&) const override { return {0, -_scroller.offset()}; }

    platform::Scroller _scroller;
};

} // namespace Tizen::Ui::Controls
