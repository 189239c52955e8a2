#include "os/tizen/CommonInputListener.h"

#include "platform/ui/Touch.h"

namespace os::tizen {

void CommonInputListener::attach() {
    _bounds = _owner.GetBoundsF();
    _owner.AddTouchEventListener(*this);
    _owner.AddKeyEventListener(*this);
    Tizen::Ui::Touch().SetMultipointEnabled(_owner, true);
}

void CommonInputListener::OnTouchPressed(Control const&, Point const& position, TouchEventInfo const& info) {
    emitTouch(Tackle::Touch::Pressed, position, info);
}

void CommonInputListener::OnTouchDoublePressed(Control const&, Point const& position,
                                               TouchEventInfo const& info) {
    emitTouch(Tackle::Touch::Pressed, position, info);
}

void CommonInputListener::OnTouchMoved(Control const&, Point const& position, TouchEventInfo const& info) {
    emitTouch(Tackle::Touch::Moved, position, info);
}

void CommonInputListener::OnTouchReleased(Control const&, Point const& position, TouchEventInfo const& info) {
    emitTouch(Tackle::Touch::Released, position, info);
}

void CommonInputListener::OnTouchCanceled(Control const&, Point const& position, TouchEventInfo const& info) {
    emitTouch(Tackle::Touch::Cancelled, position, info);
}

void CommonInputListener::OnKeyPressed(Control const&, Tizen::Ui::KeyCode key) {
    if (key == Tizen::Ui::KeyCode::Back) {
        hardwareKeyDownEvent.emit();
    }
}

void CommonInputListener::emitTouch(Tackle::Touch::Action action, Point const& position,
                                    TouchEventInfo const& info) const {
    if (Tackle* const tackle = Tackle::instance()) {
        tackle->touchEvent.emit({
            .pointId = info.GetPointId(),
            .action = action,
            .x = static_cast<float>(position.x) / _bounds.width,
            .y = static_cast<float>(position.y) / _bounds.height,
            .time = static_cast<float>(info.GetTimeStamp()) * 0.001f,
        });
    }
}

} // namespace os::tizen
