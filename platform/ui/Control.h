#pragma once

#include "platform/base/ArrayList.h"
#include "platform/base/String.h"
#include "platform/graphics/Canvas.h"
#include "platform/ui/ListenerList.h"
#include "platform/ui/Listeners.h"

#include <span>

namespace platform {
class Painter;
class Scene;

enum class TouchPhase;
} // namespace platform

namespace Tizen::Ui {

class Container;
namespace Animations {
class ControlAnimator;
}

/// A rectangle of the screen that draws itself and takes touches. Its container owns it. UI thread only.
/// Bounds are relative to the container's client area.
class Control : public Base::Object {
public:
    Control(Control const&) = delete;
    Control& operator=(Control const&) = delete;
    ~Control() override;

    /// When it first becomes part of the application's frame or of a shown popup, before its children.
    virtual result OnInitializing() { return Result::Success; }
    /// When it is removed, after its children.
    virtual result OnTerminating() { return Result::Success; }
    /// The place to draw on the control's canvas: over its own look, below its children.
    virtual result OnDraw() { return Result::Success; }
    virtual void OnUserEventReceivedN(int /*requestId*/, std::unique_ptr<Base::Collection::ArrayList>) {}

    /// Calls `OnUserEventReceivedN` on a later turn of the event loop, if the control still exists. Any
    /// thread.
    void SendUserEvent(int requestId, std::unique_ptr<Base::Collection::ArrayList> arguments);
    /// Removes the control from its container or, for a popup made with `new`, from the screen, and deletes
    /// it.
    void Destroy();

    Base::String const& GetName() const { return _name; }
    void SetName(Base::String const& name) { _name = name; }
    Container* GetParent() const { return _parent; }

    Graphics::Rectangle GetBounds() const { return _bounds; }
    Graphics::FloatRectangle GetBoundsF() const;
    int GetWidth() const { return _bounds.width; }
    int GetHeight() const { return _bounds.height; }
    Graphics::Point GetPosition() const { return _bounds.GetTopLeft(); }
    void SetBounds(Graphics::Rectangle const& bounds);
    void SetPosition(Graphics::Point position);

    bool GetShowState() const { return _isShown; }
    virtual void SetShowState(bool isShown);

    // The screen is repainted as a whole at the end of the turn, so these four ask for the same thing.
    void Invalidate(bool /*recursive*/) { RequestRedraw(); }
    void RequestRedraw(bool show = true);
    void Draw() { RequestRedraw(); }
    void Show() { RequestRedraw(); }

    /// A canvas with the control's coordinates. It may be kept, but draws only during `OnDraw`.
    std::unique_ptr<Graphics::Canvas> GetCanvasN();
    /// A picture of the control and its children.
    std::unique_ptr<Graphics::Bitmap> GetCapturedBitmapN();
    Animations::ControlAnimator* GetControlAnimator();

    /// A touch goes to the innermost control under it that has a touch listener or a use of its own for
    /// touches.
    void AddTouchEventListener(ITouchEventListener& listener) { _touchListeners.add(listener); }
    void AddKeyEventListener(IKeyEventListener& listener) { _keyListeners.add(listener); }

protected:
    Control();

    // For the platform's own controls.

    /// Paints the control's own look, with the origin at its top left corner.
    virtual void _paint(platform::Painter&) {}
    virtual bool _usesTouches() const { return false; }
    virtual void _onTouch(platform::TouchPhase, Graphics::Point) {}
    /// Its finger was taken away by a scrolling container.
    virtual void _onTouchLost() {}
    /// Whether a vertical drag that began on a child becomes this control's.
    virtual bool _scrolls() const { return false; }
    /// Whether a vertical drag stays with this control even inside one that scrolls.
    virtual bool _keepsDrags() const { return _scrolls(); }
    virtual void _onKeyReleased(KeyCode) {}
    virtual std::span<std::unique_ptr<Control> const> _children() const { return {}; }
    /// Where a child's bounds start from, in this control's coordinates.
    virtual Graphics::Point _originOf(Control const& /*child*/) const { return {}; }
    virtual bool _shows(Control const& child) const { return child._isShown; }

    /// Asks for a repaint.
    void _changed();
    /// How far a finger may slip and still be tapping, not dragging.
    static int _tapSlack();
    Graphics::Rectangle _area() const { return {0, 0, _bounds.width, _bounds.height}; }

private:
    friend class Container;
    friend class Touch;
    friend class platform::Scene;

    void _initializeTree();
    void _terminateTree();
    void _paintTree(platform::Painter& painter, Graphics::Point topLeft);
    Graphics::Point _screenPosition() const;
    bool _isHiddenByContainer() const;
    bool _isInside(Control const& ancestor) const;

    Base::String _name;
    Container* _parent = nullptr;
    Graphics::Rectangle _bounds;
    bool _isShown = true;
    bool _isInitialized = false;
    bool _isMultipoint = false;
    platform::ListenerList<ITouchEventListener> _touchListeners;
    platform::ListenerList<IKeyEventListener> _keyListeners;
    /// Shared with the control's canvases; points to a painter during `OnDraw`.
    std::shared_ptr<platform::Painter*> _canvasTarget;
    std::unique_ptr<Animations::ControlAnimator> _animator;
};

} // namespace Tizen::Ui
