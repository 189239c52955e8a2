#pragma once

#include "platform/ui/Window.h"

namespace Tizen::Ui::Controls {

class ScrollPanel;

enum class ContextMenuStyle { List = 0 };

/// A short list of actions that opens above a point of the screen, or as near as it fits. Choosing one,
/// touching elsewhere or a hardware key hides it.
class ContextMenu : public Window, private IActionEventListener {
public:
    result Construct(Graphics::Point anchor, ContextMenuStyle style);

    void AddItem(Base::String const& text, int actionId);
    void SetAnchorPosition(Graphics::Point anchor);
    /// With more items than this it scrolls.
    void SetMaxVisibleItemsCount(int count);
    void AddActionEventListener(IActionEventListener& listener) { _actionListeners.add(listener); }

private:
    void _layOut();
    void _paint(platform::Painter& painter) override;
    void _onTouchOutside() override { SetShowState(false); }
    void _onKeyReleased(KeyCode) override { SetShowState(false); }
    void OnActionPerformed(Control const& source, int actionId) override;

    Graphics::Point _anchor;
    ScrollPanel* _list = nullptr;
    int _itemCount = 0;
    int _maxVisibleItems = 4;
    platform::ListenerList<IActionEventListener> _actionListeners;
};

} // namespace Tizen::Ui::Controls
