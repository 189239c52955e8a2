#pragma once

#include "net/core/Link.h"

namespace net::core {

/// A use of a link that a driver takes on its stack while it delivers to it or checks it.
///
/// Drivers reach their links without owning them, so a visit fails when the link is not in use. It keeps the
/// link, and with it the driver, from going away; both may be gone once it has ended.
class [[nodiscard]] LinkVisit {
public:
    explicit LinkVisit(Link& link) : _link(LinkPtr::adopt(link._tryAddVisit() ? &link : nullptr)) {
        ++_depth;
    }

    /// Turns a use into a visit. `link` may be null.
    explicit LinkVisit(LinkPtr link) : _link(std::move(link)) {
        ++_depth;
        if (_link) {
            _link->_counts += Link::oneVisit;
        }
    }

    LinkVisit(LinkVisit const&) = delete;
    LinkVisit& operator=(LinkVisit const&) = delete;

    ~LinkVisit() {
        if (Link* const link = _link.detach()) {
            link->_subtract(Link::oneUse + Link::oneVisit);
        }
        --_depth;
    }

    explicit operator bool() const { return static_cast<bool>(_link); }
    LinkPtr const& link() const { return _link; }

    /// Whether somebody holds the link who is not just visiting.
    bool hasOwner() const {
        uint32_t const counts = _link->_counts;
        return Link::_usesIn(counts) > Link::_visitsIn(counts);
    }

    /// Whether the calling thread is inside any visit.
    static bool isInProgress() { return _depth > 0; }

private:
    static inline constinit thread_local unsigned _depth = 0;

    LinkPtr _link;
};

} // namespace net::core
