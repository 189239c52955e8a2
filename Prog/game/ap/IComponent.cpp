#include "game/ap/IComponent.h"

#include "game/ap/Manager.h"

namespace ap {

void IComponent::retire() {
    _point = nullptr;
    cstl::notifyDestroyed(this);
    requestDeletion();
}

bool IComponent::_raise(char const* name, luax::Object const& detail) {
    Manager const* const manager = Manager::instance();
    if (!manager || !_point) {
        return false;
    }
    // The name may be one of this component's members.
    UseScope const inUse(*this);
    Listener const listener = manager->getListener(_point->getListNumber());
    if (!listener.handles(name)) {
        return false;
    }
    if (detail) {
        listener.callMethod(name, pointToLua(_point), detail);
    } else {
        listener.callMethod(name, pointToLua(_point));
    }
    return true;
}

void IComponent::_deleteNow() {
    mem::destroy(mem::defaultPool(), this);
}

} // namespace ap
