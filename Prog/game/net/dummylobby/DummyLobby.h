#pragma once

#include <cstdint>

/// Finds one peer on the local network by UDP broadcast, without a server. The game doesn't use it.
namespace net::dummylobby {

/// In milliseconds.
struct Timing {
    uint32_t attemptCount = 15;
    uint32_t attemptLength = 3000;
    uint32_t broadcastPeriod = 50;
    uint32_t greetingPeriod = 25;
    /// A candidate that says nothing new for longer is dropped.
    uint32_t silenceLimit = 3000;
    /// For so long the chosen candidate must stay.
    uint32_t confirmationLength = 4000;
};

/// Listens on `portA` and calls on `portB`. When the first is taken the two are swapped, so that two programs
/// on one machine find each other. Blocks until a peer is found or the attempts are over, and logs which.
/// Exactly one of the two peers gets `isHigher`, by which they can share out roles.
bool findPeer(uint16_t& portA, uint16_t& portB, bool& isHigher, Timing const& timing = {});

} // namespace net::dummylobby
