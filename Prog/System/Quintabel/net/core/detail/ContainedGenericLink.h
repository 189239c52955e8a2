#pragma once

#include "net/core/detail/GenericLink.h"

namespace net::core::detail {

/// A link in its driver's table. It goes from free to claimed to open to ended, and is free again after its
/// last use.
class ContainedGenericLink : public GenericLink {
public:
    LinkState state() const override { return _state; }
    void disconnect() override;

    /// The first use of the link, which the caller then sets up; null when it is not free.
    LinkPtr tryClaim();

protected:
    explicit ContainedGenericLink(Driver& driver) : GenericLink(driver) {}

    /// Ends the set-up: from here on other threads may use what it has stored.
    void setState(LinkState state) { _state = state; }

    /// True for the one caller that ends an open link.
    bool tryEnd(LinkState endState);

    /// Overrides call this last, since it frees the slot.
    void reset() override;

private:
    std::atomic<LinkState> _state = LinkState::Free;
};

} // namespace net::core::detail
