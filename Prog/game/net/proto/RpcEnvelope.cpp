/*
 * Scrambles envelopes for sending, and opens answers by parsing, unscrambling and copying out
 * their data.
 */
#include "game/net/proto/RpcEnvelope.h"

#include "game/net/proto/ParseMessage.h"
#include "game/utils/Settings.h"
#include "ovs/Log.h"
#include "protocol/rpc.pb.h"

namespace net::proto {
namespace {

// Each field starts again with the first key. The id is set by this even if it was missing.
void scrambleFields(::rpc::RpcDescr& envelope) {
    scrambleBytes(*envelope.mutable_id());
    if (envelope.has_data()) {
        scrambleBytes(*envelope.mutable_data());
    }
}

} // namespace

void scrambleBytes(std::span<char> bytes) {
    int const setModulus = utils::integerSetting(scramblerModulusSetting, 0);
    int const modulus = setModulus > 0 ? setModulus : defaultScramblerModulus;
    int key = utils::integerSetting(scramblerAddendSetting, defaultScramblerAddend) % modulus;
    // A remainder has the sign of the addend: -3 with modulus 251 gives -3, which becomes 248.
    if (key < 0) {
        key += modulus;
    }
    for (char& byte : bytes) {
        byte ^= static_cast<char>(key);
        // The key counts up and wraps to 0 at the modulus. With 73 and 251, position 0 gets 73,
        // position 177 gets 250 and position 178 gets 0.
        key = key + 1 == modulus ? 0 : key + 1;
    }
}

// For an envelope still in plain form: a second call would undo the scrambling and leave the mark.
void scrambleRpcDescr(::rpc::RpcDescr& envelope) {
    scrambleFields(envelope);
    envelope.set_encryption(1);
}

// The mark stays set, so a second call would scramble the fields again.
void unscrambleRpcDescr(::rpc::RpcDescr& envelope) {
    if (envelope.encryption() != 0) {
        scrambleFields(envelope);
    }
}

std::unique_ptr<BufferInputZeroStream> parseRpcAnswer(cstl::Bytes answer) {
    ::rpc::RpcDescr envelope;
    if (!parseMessage(envelope, answer)) {
        OVS_LOG_ERROR(serviceLogChannel) << "Wrong server answer format (not RpcDescr)";
        return nullptr;
    }
    if (!envelope.has_data()) {
        OVS_LOG_ERROR(serviceLogChannel) << "Server answer is missing data field";
        return nullptr;
    }
    unscrambleRpcDescr(envelope);
    auto data = std::make_unique<BufferInputZeroStream>(cstl::asBytes(envelope.data()));
    // A shorter copy means that there was no memory for it, and counts as no answer.
    return data->bytes().size() == envelope.data().size() ? std::move(data) : nullptr;
}

// The whole data must equal this text; a longer message that starts with it is no match.
bool isServerException(cstl::Bytes data) {
    return cstl::asText(data) == "ServerException";
}

bool isServerError(cstl::Bytes answer) {
    if (answer.empty()) {
        OVS_LOG_ERROR(serviceLogChannel) << "Got server error message with zero size";
        return false;
    }
    auto const data = parseRpcAnswer(answer);
    return data && isServerException(data->bytes());
}

} // namespace net::proto
