/*
 * Holds a control's bounds, visibility and place in the tree, and runs the recursive passes over
 * that tree. Changes to bounds or visibility only mark the scene as changed. Initialising goes
 * from parent to child and terminating from child to parent, while painting draws a control before
 * its children. Canvases share one painter pointer with the control, which is set just while
 * `OnDraw` runs.
 */
#include "platform/ui/Control.h"

#include "platform/host/Environment.h"
#include "platform/host/EventLoop.h"
#include "platform/ui/Container.h"
#include "platform/ui/ControlAnimator.h"
#include "platform/ui/Look.h"
#include "platform/ui/Scene.h"

namespace Tizen::Ui {

using namespace Graphics;
using platform::EventLoop;
using platform::Painter;
using platform::Scene;

namespace {

constexpr int maxCoordinate = 1'000'000;

} // namespace

Control::Control() : _canvasTarget(std::make_shared<Painter*>()) {}

Control::~Control() {
    // Posted user events capture `this`, so they must be dropped before the object is gone.
    EventLoop::instance().cancel(this);
    Scene::instance().forget(*this);
}

void Control::SendUserEvent(int requestId, std::unique_ptr<Base::Collection::ArrayList> arguments) {
    // A task must be copyable.
    auto const parcel = std::make_shared<decltype(arguments)>(std::move(arguments));
    EventLoop::instance().post(
        this, [this, requestId, parcel] { OnUserEventReceivedN(requestId, std::move(*parcel)); });
}

void Control::Destroy() {
    if (_parent) {
        _parent->RemoveControl(*this);
    } else {
        Scene::instance().closePopup(*this);
        // The control takes ownership of itself here, so one without a parent must come from `new`
        // and have no other owner.
        EventLoop::instance().dispose(std::unique_ptr<Control>(this));
    }
}

FloatRectangle Control::GetBoundsF() const {
    return {static_cast<float>(_bounds.x), static_cast<float>(_bounds.y), static_cast<float>(_bounds.width),
            static_cast<float>(_bounds.height)};
}

void Control::SetBounds(Rectangle const& bounds) {
    // Bounds may come from a file, and sums of them must not overflow.
    auto const limited = [](int value) { return std::clamp(value, -maxCoordinate, maxCoordinate); };
    // An x of 2,000,000 becomes 1,000,000, and adding a width of at most as much stays far below
    // the limit of an int.
    _bounds = {limited(bounds.x), limited(bounds.y), limited(bounds.width), limited(bounds.height)};
    _changed();
}

void Control::SetPosition(Point position) {
    SetBounds({position.x, position.y, _bounds.width, _bounds.height});
}

void Control::SetShowState(bool isShown) {
    _isShown = isShown;
    // Not `RequestRedraw`, which would skip the repaint that hiding needs once the container no
    // longer shows the control.
    _changed();
}

void Control::RequestRedraw(bool) {
    if (!_isHiddenByContainer()) {
        _changed();
    }
}

std::unique_ptr<Canvas> Control::GetCanvasN() {
    return std::make_unique<Canvas>(_canvasTarget);
}

std::unique_ptr<Bitmap> Control::GetCapturedBitmapN() {
    double const scale = platform::environment::layoutScale();
    auto bitmap = std::make_unique<Bitmap>();
    // At a scale of 1.5, a control of 101 by 50 gives 151 by 75 pixels, as the cast cuts fractions
    // off.
    if (IsFailed(bitmap->Construct(
            {static_cast<int>(GetWidth() * scale), static_cast<int>(GetHeight() * scale)}))) {
        return nullptr;
    }
    bitmap->SetDensity(scale);
    Painter painter(*bitmap);
    // The empty origin puts the control in the bitmap's corner, wherever it lies on the screen.
    _paintTree(painter, {});
    return bitmap;
}

Animations::ControlAnimator* Control::GetControlAnimator() {
    if (!_animator) {
        _animator = std::make_unique<Animations::ControlAnimator>(*this);
    }
    return _animator.get();
}

void Control::_changed() {
    Scene::instance().markChanged();
}

int Control::_tapSlack() {
    return platform::look::scaled(16);
}

void Control::_initializeTree() {
    if (!_isInitialized) {
        // Set before the call, so that children added in `OnInitializing` are initialised at once;
        // the loop below then does not call them a second time.
        _isInitialized = true;
        OnInitializing();
    }
    // By index, since a child's initialisation may add controls.
    for (size_t i = 0; i < _children().size(); ++i) {
        _children()[i]->_initializeTree();
    }
}

void Control::_terminateTree() {
    for (size_t i = 0; i < _children().size(); ++i) {
        _children()[i]->_terminateTree();
    }
    if (_isInitialized) {
        // Cleared first, so that a nested pass does not call `OnTerminating` twice.
        _isInitialized = false;
        OnTerminating();
    }
}

void Control::_paintTree(Painter& painter, Point topLeft) {
    Painter::Inside const inside(painter, {topLeft.x, topLeft.y, _bounds.width, _bounds.height});
    _paint(painter);
    *_canvasTarget = &painter;
    OnDraw();
    *_canvasTarget = nullptr;
    for (size_t i = 0; i < _children().size(); ++i) {
        // A child that is not shown is skipped with all that it contains, so their `OnDraw` does
        // not run either.
        if (Control& child = *_children()[i]; _shows(child)) {
            child._paintTree(painter, _originOf(child) + child.GetPosition());
        }
    }
}

Point Control::_screenPosition() const {
    Control const* const parent = _parent;
    // A child at y = 20, in a top container at y = 100 whose origin for it is 50, lies at 170.
    return parent ? parent->_screenPosition() + parent->_originOf(*this) + GetPosition() : GetPosition();
}

bool Control::_isHiddenByContainer() const {
    Control const* const parent = _parent;
    // The control's own show state counts too, through `_shows`. One without a parent is never
    // hidden in this sense.
    return parent && (!parent->_shows(*this) || parent->_isHiddenByContainer());
}

bool Control::_isInside(Control const& ancestor) const {
    // A control counts as inside itself.
    return this == &ancestor || (_parent && _parent->_isInside(ancestor));
}

} // namespace Tizen::Ui
