#pragma once

#include "net/core/Driver.h"
#include "net/core/detail/MessageAssembler.h"
#include "net/core/detail/WrappingLink.h"

namespace net::core::detail {

/// The receiving side of a layer that restores message boundaries on a byte stream, where each message
/// travels behind its length. One that the driver's pool can't hold disconnects the link.
///
/// A new `Length` decodes one prefix: `bool feed(std::byte)` is true for its last byte, and `value()` is the
/// result.
template <class Length>
class LengthPrefixLink : public WrappingLink {
public:
    explicit LengthPrefixLink(Driver& driver) : WrappingLink(driver) {}

protected:
    virtual void onMessage(cstl::Bytes message) { deliverPackets(message); }

private:
    using Status = MessageAssembler::Status;

    void onIncomingPackets(LinkPtr const&, cstl::Bytes chunk) final {
        while (!_hasLostTrack && _readLength(chunk)) {
            cstl::Bytes message;
            Status const status = _assembler.collect(chunk, _length.value(), driver().pool(), message);
            if (status == Status::Incomplete) {
                return;
            }
            _expectLength();
            if (status == Status::Complete) {
                onMessage(message);
            } else {
                _hasLostTrack = true;
                disconnect();
            }
        }
    }

    void onReset() final {
        _assembler.reset();
        _expectLength();
        _hasLostTrack = false;
    }

    /// False when the chunk ends before the length does.
    bool _readLength(cstl::Bytes& chunk) {
        while (!_hasLength && !chunk.empty()) {
            _hasLength = _length.feed(chunk.front());
            chunk = chunk.subspan(1);
        }
        return _hasLength;
    }

    void _expectLength() {
        _length = {};
        _hasLength = false;
    }

    Length _length;
    bool _hasLength = false;
    bool _hasLostTrack = false; ///< a message was skipped, so the rest of the stream means nothing
    MessageAssembler _assembler;
};

} // namespace net::core::detail
