#include "net/core/detail/GenericLightweight.h"

#include "net/core/LinkVisit.h"

namespace net::core::detail {

GenericLightweight::GenericLightweight(LinkPtr const& lower, uint32_t addedCapabilities,
                                       mem::PoolPtr const& pool)
    : Driver(lower->driver().capabilities() | addedCapabilities, pool),
      _ownLink(*this),
      _lower(_ownLink, *this) {
    _lower.hold(lower);
}

void GenericLightweight::update() {
    if (LinkVisit const visit{_ownLink}) {
        _lower->driver().update();
    }
}

Driver* GenericLightweight::getWrappedDriver() {
    LinkVisit const visit(_ownLink);
    return visit ? &_lower->driver() : nullptr;
}

} // namespace net::core::detail
