/*
 * Registers with a link for the recorder's lifetime and stores a copy of every packet under a
 * mutex, so that a test can look at the packets or wait for them from its own thread.
 */
#include "tests/support/links/PacketRecorder.h"

#include "tests/support/WaitUntil.h"

namespace support {

std::string fromHex(std::string_view digits) {
    std::string bytes;
    std::string pair;
    for (char const digit : digits) {
        // "0A ff" gives the bytes 10 and 255. A single digit left at the end is dropped.
        if (digit != ' ' && (pair += digit).size() == 2) {
            bytes += static_cast<char>(std::stoi(std::exchange(pair, {}), nullptr, 16));
        }
    }
    return bytes;
}

PacketRecorder::PacketRecorder(net::core::LinkPtr link, Reaction reaction)
    : _link(std::move(link)), _reaction(std::move(reaction)) {
    _link->addProcessor(this);
}

PacketRecorder::~PacketRecorder() {
    _link->removeProcessor(this);
}

Packets PacketRecorder::packets() const {
    std::scoped_lock lock(_mutex);
    return _packets;
}

Packets PacketRecorder::take() {
    std::scoped_lock lock(_mutex);
    return std::exchange(_packets, {});
}

Packets PacketRecorder::waitAndTake(size_t count) {
    // A time-out shows in the result.
    (void)waitUntil([&] {
        // Held only for each check, so packets can arrive in between and `take` can lock again
        // afterwards.
        std::scoped_lock lock(_mutex);
        return _packets.size() >= count;
    });
    return take();
}

bool PacketRecorder::waitForDisconnection() const {
    return waitUntil([this] { return _disconnections > 0; });
}

void PacketRecorder::onIncomingPackets(net::core::LinkPtr const& link, cstl::Bytes bytes) {
    {
        // Released before the reaction runs, which may therefore call the recorder's own methods
        // without a deadlock.
        std::scoped_lock lock(_mutex);
        _packets.emplace_back(cstl::asText(bytes));
    }
    if (_reaction) {
        _reaction(link, std::string(cstl::asText(bytes)));
    }
}

} // namespace support
