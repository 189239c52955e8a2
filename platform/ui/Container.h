#pragma once

#include "platform/ui/Control.h"

namespace Tizen::Ui {

/// A control that owns other controls; later ones lie on top.
class Container : public Control {
public:
    ~Container() override;

    result Construct(Graphics::Rectangle const& bounds);

    /// Takes `control`, initialises it if this container is initialised, and returns it.
    template <typename ControlClass>
    ControlClass* AddControl(std::unique_ptr<ControlClass> control) {
        ControlClass* const added = control.get();
        _add(std::move(control));
        return added;
    }
    /// Terminates the child, and destroys it as soon as the running callback has returned.
    result RemoveControl(Control& control);

    /// The child of that name; null when there is none or it is no `ControlClass`.
    template <typename ControlClass = Control>
    ControlClass* GetControl(Base::String const& name, bool recursive = false) const {
        return dynamic_cast<ControlClass*>(_find(name, recursive));
    }

protected:
    std::span<std::unique_ptr<Control> const> _children() const override { return _controls; }
    virtual void _onRemoved(Control&) {}

private:
    void _add(std::unique_ptr<Control> control);
    Control* _find(Base::String const& name, bool recursive) const;

    std::vector<std::unique_ptr<Control>> _controls;
};

} // namespace Tizen::Ui
