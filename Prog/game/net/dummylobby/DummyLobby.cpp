/*
 * Finds a peer by broadcasting an id with a count of 1 and trading rising counts with whoever
 * answers. `findPeer` builds the driver and hands it to a `Connector`, which turns each incoming
 * link into a `Connectee` and keeps greeting it. Links and packets come in while
 * `_serveCandidates` updates the driver, so the search must keep calling it. The first candidate
 * to reach `winningCount` displaces the others and must then last through a confirmation.
 */
#include "game/net/dummylobby/DummyLobby.h"

#include "cstl/ByteWriter.h"
#include "net/core/drivers/PosixUdp.h"
#include "net/core/drivers/Signature.h"
#include "ovs/Log.h"
#include "thread/Clock.h"
#include "thread/Thread.h"

#include <algorithm>
#include <list>
#include <optional>

namespace net::dummylobby {
namespace {

constexpr char const* logChannel = "DummyLobby";
constexpr char const* protocolTag = "net::dummylobby";
constexpr uint32_t linkCount = 4;
constexpr size_t messageSize = 16;

/// Each side answers a count with the next one, so a high count proves that both hear each other.
constexpr uint32_t winningCount = 10;

void sendMessage(core::Link& link, uint64_t ownId, uint32_t count) {
    // The id fills bytes 0 to 7 and the count bytes 8 to 11; the last four stay zero. The receiver
    // ignores anything shorter than the full 16.
    std::byte message[messageSize] = {};
    cstl::ByteWriter writer(message, std::endian::big);
    writer.write(ownId);
    writer.write(count);
    link.send(message);
}

/// True, once, when more than `period` has passed since it last was.
bool isDue(std::optional<uint64_t>& last, uint32_t period) {
    uint64_t const now = timer::getMilliseconds();
    // An empty `last` is due at once. With a period of 50 and a last time of 1000, 1050 is too
    // early and 1051 is due.
    if (last && now - *last <= period) {
        return false;
    }
    last = now;
    return true;
}

/// One candidate.
class Connectee final : private core::IncomingPacketsProcessor {
public:
    Connectee(core::LinkPtr link, uint64_t ownId) : _link(std::move(link)), _ownId(ownId) {
        _link->addProcessor(this);
    }
    ~Connectee() override { _link->removeProcessor(this); }

    core::Link const& link() const { return *_link; }
    uint32_t count() const { return _count; }
    bool isHigher() const { return _isHigher; }
    uint64_t silence() const { return timer::getMilliseconds() - _lastHeard; }

    void greetEvery(uint32_t period) {
        if (isDue(_lastSent, period)) {
            sendMessage(*_link, _ownId, _count + 1);
        }
    }

private:
    void onIncomingPackets(core::LinkPtr const&, cstl::Bytes bytes) override {
        cstl::ByteReader reader(bytes, std::endian::big);
        auto const senderId = reader.read<uint64_t>();
        auto const count = reader.read<uint32_t>();
        if (bytes.size() < messageSize || senderId == _ownId) {
            return;
        }
        // Both sides compare the same two ids, which differ here, so they come to opposite
        // answers.
        _isHigher = _ownId > senderId;
        // Only a higher count renews `_lastHeard`, so a peer that merely repeats itself falls
        // silent in the end. After hearing 4 we send 5 at each greeting until 6 comes, which makes
        // up for lost packets.
        if (count > _count) {
            _count = count;
            _lastHeard = timer::getMilliseconds();
        }
    }

    core::LinkPtr const _link;
    uint64_t const _ownId;
    uint32_t _count = 0;
    bool _isHigher = false;
    uint64_t _lastHeard = timer::getMilliseconds();
    // The first greeting thus waits for a full period. This needs `_lastHeard` to be declared
    // earlier.
    std::optional<uint64_t> _lastSent = _lastHeard;
};

/// One search. Its driver has no thread, so everything happens inside `search`.
class Connector final : private core::IncomingLinksProcessor {
public:
    Connector(core::DriverPtr driver, Timing const& timing)
        : _driver(std::move(driver)),
          _broadcastLink(_driver->asBroadcastDriver()->createBroadcastLink()),
          _timing(timing) {
        _source().addProcessor(this);
    }
    ~Connector() override { _source().removeProcessor(this); }

    /// Null when nobody was found.
    Connectee const* search() {
        for (uint32_t attempt = 0; _broadcastLink && attempt < _timing.attemptCount; ++attempt) {
            // Candidates and their counts carry over to the next attempt. A confirmation that has
            // begun isn't cut short by `end`, so with the default timing an attempt can outlast
            // its 3000 ms.
            for (uint64_t const end = _timeIn(_timing.attemptLength); timer::getMilliseconds() < end;) {
                if (isDue(_lastBroadcast, _timing.broadcastPeriod)) {
                    sendMessage(*_broadcastLink, _ownId, 1);
                }
                _serveCandidates();
                if (_chooseWinner() && _confirmWinner()) {
                    return &_candidates.front();
                }
            }
        }
        return nullptr;
    }

private:
    static uint64_t _timeIn(uint32_t milliseconds) { return timer::getMilliseconds() + milliseconds; }

    core::IncomingLinksSource& _source() const {
        return *_driver->asLinksEmittingDriver()->getIncomingLinksSource();
    }

    void onIncomingLink(core::IncomingLinksSource*, core::LinkPtr const& link) override {
        if (!_isFinished && _candidates.size() < linkCount) {
            _candidates.emplace_back(link, _ownId);
        }
    }

    void _serveCandidates() {
        thread::sleep(1);
        _driver->update();
        for (Connectee& candidate : _candidates) {
            candidate.greetEvery(_timing.greetingPeriod);
        }
        // This waits until the update is over, so no candidate is destroyed inside its own packet
        // callback.
        _candidates.remove_if(
            [this](Connectee const& other) { return other.silence() > _timing.silenceLimit; });
    }

    /// Leaves only the winner, if there is one.
    bool _chooseWinner() {
        // An empty list gives `end()`, and among equal counts the oldest candidate wins.
        auto const best = std::ranges::max_element(_candidates, {}, &Connectee::count);
        if (best == _candidates.end() || best->count() < winningCount) {
            return false;
        }
        _candidates.remove_if([&](Connectee const& other) { return &other != &*best; });
        return true;
    }

    bool _confirmWinner() {
        // Set before the first update, so that no newcomer joins the winner. If the winner falls
        // silent the list becomes empty, the flag is cleared, and `search` goes on with new
        // candidates. By default 4000 ms of confirmation exceed the silence limit of 3000, so a
        // peer that stopped just before the choice is still noticed.
        _isFinished = true;
        for (uint64_t const end = _timeIn(_timing.confirmationLength);
             _isFinished && timer::getMilliseconds() < end;) {
            _serveCandidates();
            _isFinished = _candidates.size() == 1;
        }
        return _isFinished;
    }

    // Declared first, so it is destroyed after the candidates and the broadcast link.
    core::DriverPtr const _driver;
    core::LinkPtr const _broadcastLink;
    Timing const _timing;
    uint64_t const _ownId = static_cast<uint64_t>(timer::getMicroseconds()) * 17;
    // A list, because each candidate registers its own address with its link, and removing others
    // must not move it.
    std::list<Connectee> _candidates;
    std::optional<uint64_t> _lastBroadcast;
    /// While this is set no new candidate is taken.
    bool _isFinished = false;
};

core::DriverPtr createDriver(uint16_t& portA, uint16_t& portB) {
    mem::PoolPtr const& pool = core::getDefaultPool();
    core::DriverPtr driver = core::drivers::createPosixUdp(false, linkCount, portA, portB, pool);
    if (!driver) {
        // Both are references, so `findPeer`'s caller sees the swap, even when the second try
        // fails too.
        std::swap(portA, portB);
        driver = core::drivers::createPosixUdp(false, linkCount, portA, portB, pool);
    }
    driver = core::wrapForCapabilities(driver, core::kCapBoundaries | core::kCapIntegrity, linkCount, pool);
    return core::drivers::createSignature(driver, linkCount, protocolTag, pool);
}

bool fail(char const* reason) {
    OVS_LOG_ERROR(logChannel) << reason;
    return false;
}

} // namespace

bool findPeer(uint16_t& portA, uint16_t& portB, bool& isHigher, Timing const& timing) {
    core::DriverPtr const driver = createDriver(portA, portB);
    if (!driver) {
        return fail("Failed to create driver");
    }
    Connector connector(driver, timing);
    // This points into the connector's list, so it is good only while `connector` lives.
    Connectee const* const peer = connector.search();
    if (!peer) {
        return fail("Failed to connect");
    }
    char address[64];
    if (peer->link().describe(address, sizeof(address)) < 0) {
        return fail("Not enough place in addr string");
    }
    OVS_LOG_ERROR(logChannel) << "Found connection candidate at " << address;
    isHigher = peer->isHigher();
    return true;
}

} // namespace net::dummylobby
