#pragma once

#include "game/ap/IComponent.h"

namespace ap {

/// Owns the components that scripts have made and not yet given to a point or to a group of drawings.
class LooseComponents {
public:
    ~LooseComponents() { clear(); }

    /// Gives the component back for the script to hold; null for null.
    template <class T>
    T* keep(ComponentPtr<T> component) {
        if (component) {
            _components.push_back(*component);
        }
        return component.release();
    }

    /// Hands a component over. Empty when it has an owner already.
    template <class T>
    ComponentPtr<T> take(T& component) {
        if (!_components.contains(component)) {
            return nullptr;
        }
        _components.erase(component);
        return ComponentPtr<T>(&component);
    }

    void clear() {
        while (IComponent* const component = _components.pop_front()) {
            component->retire();
        }
    }

private:
    cstl::SafeExclusiveBDList<IComponent> _components;
};

} // namespace ap
