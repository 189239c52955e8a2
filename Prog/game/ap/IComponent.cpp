#include "game/ap/IComponent.h"

#include "game/ap/Manager.h"

namespace ap {

void IComponent::retire() {
    _point = nullptr;
    // A handle hangs on the address of whichever class it is for, and the whole object may begin before this
    // base.
    auto const* const begin = static_cast<std::byte const*>(dynamic_cast<void const*>(this));
    auto const* const end = reinterpret_cast<std::byte const*>(this + 1);
    cstl::notifyDestroyed(begin, end - begin);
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
