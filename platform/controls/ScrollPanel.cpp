/*
 * Scrolls a panel by touch: each event measures anew how far the lowest child reaches, and gives
 * the scroller the height that overflows the panel.
 */
#include "platform/controls/ScrollPanel.h"

namespace Tizen::Ui::Controls {

void ScrollPanel::_onTouch(platform::TouchPhase phase, Graphics::Point position) {
    int contentHeight = 0;
    for (auto const& child : _children()) {
        contentHeight = std::max(contentHeight, child->GetPosition().y + child->GetHeight());
    }
    _scroller.follow(phase, position.y, contentHeight - GetHeight());
    _changed();
}

} // namespace Tizen::Ui::Controls
