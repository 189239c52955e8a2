/*
 * Keeps an owning list of children and takes each through adding, initialising, terminating and
 * disposal. The scene is told to forget a control before it leaves the tree, and a removed one
 * goes to the event loop to be destroyed.
 */
#include "platform/ui/Container.h"

#include "platform/host/EventLoop.h"
#include "platform/ui/Scene.h"

namespace Tizen::Ui {

Container::~Container() {
    // While the children can still find their way up to it.
    platform::Scene::instance().forget(*this);
}

result Container::Construct(Graphics::Rectangle const& bounds) {
    SetBounds(bounds);
    return Result::Success;
}

result Container::RemoveControl(Control& control) {
    if (control._parent != this) {
        return Result::ObjectNotFound;
    }
    platform::Scene::instance().forget(control);
    control._terminateTree();

    // Looked up only now, since `OnTerminating` may add or remove siblings and shift the list.
    auto const place = std::ranges::find(_controls, &control, &std::unique_ptr<Control>::get);
    if (place == _controls.end()) {
        // Its termination has removed it already.
        return Result::Success;
    }
    // The child is out of the list and has no parent by the time `_onRemoved` runs.
    std::unique_ptr<Control> removed = std::move(*place);
    _controls.erase(place);
    removed->_parent = nullptr;
    _onRemoved(control);
    platform::EventLoop::instance().dispose(std::move(removed));
    return Result::Success;
}

void Container::_add(std::unique_ptr<Control> control) {
    Control& added = *_controls.emplace_back(std::move(control));
    added._parent = this;
    // In a container not yet initialised, the child waits for the container's own
    // `_initializeTree`.
    if (_isInitialized) {
        added._initializeTree();
    }
    _changed();
}

Control* Container::_find(Base::String const& name, bool recursive) const {
    for (auto const& control : _controls) {
        if (control->GetName() == name) {
            return control.get();
        }
        auto const* container = recursive ? dynamic_cast<Container const*>(control.get()) : nullptr;
        // Depth first: everything inside a child is searched before its next sibling, and the
        // first match wins.
        if (Control* const inner = container ? container->_find(name, true) : nullptr) {
            return inner;
        }
    }
    return nullptr;
}

} // namespace Tizen::Ui
