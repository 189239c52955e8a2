#pragma once

#include "mem/PoolArray.h"
#include "net/core/Driver.h"

namespace net::core::detail {

/// The links of one driver, allocated with it in its pool. LinkT is a ContainedGenericLink made from a
/// Driver&.
template <class LinkT>
class LinkTable {
public:
    LinkTable(Driver& driver, uint32_t count) : _links(driver.pool(), count, driver), _wantedCount(count) {}

    bool isAllocated() const { return _links.size() == _wantedCount; }
    size_t wantedCount() const { return _wantedCount; }

    /// The first free link, claimed and with one use; null when there is none. Any thread may claim.
    cstl::RefPtr<LinkT> claim() {
        for (LinkT& link : _links) {
            if (LinkPtr use = link.tryClaim()) {
                return cstl::RefPtr<LinkT>::adopt(static_cast<LinkT*>(use.detach()));
            }
        }
        return nullptr;
    }

    /// All slots. Take a LinkVisit before touching more of one than its state.
    LinkT* begin() const { return _links.begin(); }
    LinkT* end() const { return _links.end(); }

private:
    mem::PoolArray<LinkT> _links;
    size_t _wantedCount;
};

} // namespace net::core::detail
