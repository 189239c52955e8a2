/*
 * Stacks a button for each item in a scroll panel and listens to them all. Changes of items,
 * anchor or visible count end in `_layOut`, which sizes the list and fits the window around it.
 * `Construct` must come first, since it creates the list.
 */
#include "platform/controls/ContextMenu.h"

#include "platform/controls/Button.h"
#include "platform/controls/ScrollPanel.h"
#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

using namespace Graphics;
namespace look = platform::look;

namespace {

Dimension itemSize() {
    return {look::scaled(340), look::scaled(90)};
}

} // namespace

result ContextMenu::Construct(Point anchor, ContextMenuStyle) {
    _list = AddControl(std::make_unique<ScrollPanel>());
    SetAnchorPosition(anchor);
    return Result::Success;
}

void ContextMenu::AddItem(Base::String const& text, int actionId) {
    auto const [width, height] = itemSize();
    Button* const item = _list->AddControl(std::make_unique<Button>());
    item->Construct({0, _itemCount++ * height, width, height}, text);
    item->SetActionId(actionId);
    item->AddActionEventListener(*this);
    _layOut();
}

void ContextMenu::SetAnchorPosition(Point anchor) {
    _anchor = anchor;
    _layOut();
}

void ContextMenu::SetMaxVisibleItemsCount(int count) {
    _maxVisibleItems = std::max(count, 1);
    _layOut();
}

void ContextMenu::_layOut() {
    int const margin = look::scaled(12);
    // Six items with a maximum of four give a list four items high; the rest is reached by
    // scrolling.
    Rectangle const list{margin, margin, itemSize().width,
                         std::min(_itemCount, _maxVisibleItems) * itemSize().height};
    _list->SetBounds(list);

    Rectangle const room = look::screenBounds().Inflated(-margin, -margin);
    auto const [width, height] = list.Inflated(margin, margin).GetSize();
    // Prefers to be centred above the anchor. `min` keeps the right and bottom edges on the
    // screen; `max` comes last, so a menu that is too large keeps its top left corner visible.
    SetBounds({std::max(room.x, std::min(_anchor.x - width / 2, room.x + room.width - width)),
               std::max(room.y, std::min(_anchor.y - height, room.y + room.height - height)), width, height});
}

void ContextMenu::_paint(platform::Painter& painter) {
    painter.fillRoundRectangle(_area(), look::corner(), look::raised);
}

void ContextMenu::OnActionPerformed(Control const&, int actionId) {
    // Hidden before the listeners run, so one that shows the menu again is not undone.
    SetShowState(false);
    _actionListeners.notify(&IActionEventListener::OnActionPerformed, *this, actionId);
}

} // namespace Tizen::Ui::Controls
