#pragma once

#include "platform/controls/Panel.h"

namespace Tizen::Ui::Controls {

struct FooterItem {
    int actionId = 0;
    Base::String text{};
    Graphics::Bitmap normalBackground{};
    Graphics::Bitmap pressedBackground{};
};

/// The bar of buttons at the bottom of a form; they share its width.
class Footer : public Panel, private IActionEventListener {
public:
    Footer();

    void AddItem(FooterItem const& item);
    int GetItemCount() const { return static_cast<int>(_children().size()); }
    void AddActionEventListener(IActionEventListener& listener) { _actionListeners.add(listener); }

private:
    void OnActionPerformed(Control const& source, int actionId) override;

    platform::ListenerList<IActionEventListener> _actionListeners;
};

} // namespace Tizen::Ui::Controls
