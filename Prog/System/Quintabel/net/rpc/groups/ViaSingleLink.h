#pragma once

#include "net/core/FaultLimit.h"
#include "net/core/Link.h"
#include "net/rpc/Group.h"

namespace net::rpc::groups {

/// Carries calls to the objects of a peer's group, one message each, and runs the peer's calls on ours.
///
/// Both sides attach objects of the same classes in the same order. The link must keep message boundaries.
/// Received calls run on the link's delivering thread.
class ViaSingleLink final : public Group, public core::IncomingPacketsProcessor {
public:
    /// With `withChecks`, which must match the peer's, calls also name the object's signature and the
    /// method's hash. `link` may be null.
    ViaSingleLink(uint32_t capacity, core::LinkPtr link, bool withChecks);
    ~ViaSingleLink() override;

    core::LinkPtr const& link() const { return _link; }

    void beginCall(Method const& method, StreamBoth& stream) override;

    /// Drops the call silently unless the link is open.
    void endCall(Method const& method, StreamBoth& stream) override;

    /// Runs one of the peer's messages, unless it is malformed or names a method that we don't have.
    void receiveCall(cstl::Bytes message);

private:
    void onIncomingPackets(core::LinkPtr const&, cstl::Bytes bytes) override { receiveCall(bytes); }

    core::LinkPtr const _link;
    bool const _withChecks;
    /// Guarded by the dispatch lock.
    core::FaultLimit _faults;
};

} // namespace net::rpc::groups
