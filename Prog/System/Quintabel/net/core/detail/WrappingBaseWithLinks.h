#pragma once

#include "net/core/detail/LinkTable.h"
#include "net/core/detail/WrappingBase.h"
#include "net/core/detail/WrappingLink.h"

namespace net::core::detail {

/// A layer with a fixed table of LinkT, a WrappingLink made from a Driver&.
/// A derived class implements send(), usually by way of sendBelow(), and is made with Driver::create.
template <class LinkT>
class WrappingBaseWithLinks : public WrappingBase {
public:
    /// Null when `lower` is, or when all links are in use.
    LinkPtr wrap(LinkPtr const& lower) override {
        cstl::RefPtr<LinkT> const link = lower ? _links.claim() : nullptr;
        return link && link->attach(lower) ? link : nullptr;
    }

protected:
    WrappingBaseWithLinks(DriverPtr const& lower, uint32_t linkCount, uint32_t capabilities,
                          mem::PoolPtr const& pool)
        : WrappingBase(lower, capabilities, pool), _links(*this, linkCount) {}

    bool startUp() override { return _links.isAllocated(); }

    LinkTable<LinkT> const& links() const { return _links; }
    static LinkT& linkOf(SendTargetList const& target) { return static_cast<LinkT&>(*target.link); }

private:
    LinkTable<LinkT> _links;
};

} // namespace net::core::detail
