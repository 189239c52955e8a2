#pragma once

#include "os/tizen/Tackle.h"
#include "platform/ui/Listeners.h"

namespace os::tizen {

/// Turns a control's touches into `Tackle::touchEvent` and its back key into `hardwareKeyDownEvent`. It must
/// live as long as the control takes input, which is easiest as a member of the control. UI thread only.
class CommonInputListener final : private Tizen::Ui::ITouchEventListener,
                                  private Tizen::Ui::IKeyEventListener {
public:
    explicit CommonInputListener(Tizen::Ui::Control& owner) : _owner(owner) {}

    /// Starts listening, to all fingers. Positions are measured against the control's present size.
    void attach();
    /// There is nothing to undo: a control forgets its listeners when it goes.
    void detach() {}

private:
    using Control = Tizen::Ui::Control;
    using Point = Tizen::Graphics::Point;
    using TouchEventInfo = Tizen::Ui::TouchEventInfo;

    void OnTouchPressed(Control const&, Point const& position, TouchEventInfo const& info) override;
    void OnTouchDoublePressed(Control const&, Point const& position, TouchEventInfo const& info) override;
    void OnTouchMoved(Control const&, Point const& position, TouchEventInfo const& info) override;
    void OnTouchReleased(Control const&, Point const& position, TouchEventInfo const& info) override;
    void OnTouchCanceled(Control const&, Point const& position, TouchEventInfo const& info) override;
    void OnKeyPressed(Control const&, Tizen::Ui::KeyCode key) override;

    void emitTouch(Tackle::Touch::Action action, Point const& position, TouchEventInfo const& info) const;

    Control& _owner;
    Tizen::Graphics::FloatRectangle _bounds;
};

} // namespace os::tizen
