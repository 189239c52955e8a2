#pragma once

#include "game/ap/Manager.h"

// What the bindings of the component factories share. A script only borrows the component that it makes: the
// manager keeps it until a point takes it.
namespace ap {

/// The component that `make()` gives. Null, without a call, while there is no manager.
template <class Make>
auto* lendResultOf(Make make) {
    Manager* const manager = Manager::instance();
    return manager ? manager->getLooseComponents().keep(make()) : nullptr;
}

/// A new `T(args...)`.
template <class T, class... Args>
T* lendNew(Args const&... args) {
    return lendResultOf([&] { return makeComponent<T>(args...); });
}

/// Null while there are none, which a running manager logs.
inline PhysicParam const* requirePhysicsParams() {
    return Manager::instance() ? Manager::instance()->requirePhysicsParams() : nullptr;
}

} // namespace ap
