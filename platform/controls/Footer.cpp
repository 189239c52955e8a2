/*
 * Lays out a row of equally wide buttons, one per added item, and passes their presses on. The
 * footer listens to its buttons itself and notifies its own listeners with itself as the source,
 * so they see the footer and an action id.
 */
#include "platform/controls/Footer.h"

#include "platform/controls/Button.h"
#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

namespace look = platform::look;

Footer::Footer() {
    SetBackgroundColor(look::surface);
}

void Footer::AddItem(FooterItem const& item) {
    Button* const button = AddControl(std::make_unique<Button>());
    button->SetActionId(item.actionId);
    button->SetText(item.text);
    button->SetNormalBackgroundBitmap(item.normalBackground);
    button->SetPressedBackgroundBitmap(item.pressedBackground);
    button->AddActionEventListener(*this);

    // The count already includes the new button, so it is not zero. If the gap is 12, a width of
    // 720 and three items give a stride of 236: buttons 224 wide at 12, 248 and 484, ending 12
    // before the edge.
    int const gap = look::scaled(12);
    int const stride = (GetWidth() - gap) / GetItemCount();
    int x = gap;
    for (auto const& child : _children()) {
        child->SetBounds({x, gap, stride - gap, GetHeight() - 2 * gap});
        x += stride;
    }
}

void Footer::OnActionPerformed(Control const&, int actionId) {
    _actionListeners.notify(&IActionEventListener::OnActionPerformed, *this, actionId);
}

} // namespace Tizen::Ui::Controls
