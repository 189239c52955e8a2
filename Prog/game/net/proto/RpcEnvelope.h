#pragma once

#include "cstl/ByteReader.h"
#include "game/net/proto/BufferInputZeroStream.h"

#include <memory>

namespace rpc {
class RpcDescr;
}

// The envelope of remote calls and their answers. UI thread only, because the scrambler reads settings.
namespace net::proto {

inline constexpr char const* serviceLogChannel = "net::proto::Service";

/// The scrambler's two numbers, which the game shares with its servers. A modulus below 1 counts as unset.
inline constexpr char const* scramblerAddendSetting = "RpcScramblerAddend";
inline constexpr char const* scramblerModulusSetting = "RpcScramblerModulus";
inline constexpr int defaultScramblerAddend = 73;
inline constexpr int defaultScramblerModulus = 251;

/// XORs each byte with (its position + the addend) modulo the modulus, so it is its own inverse. It keeps
/// nothing secret.
void scrambleBytes(std::span<char> bytes);

/// Scrambles the id and the data, and marks the envelope so.
void scrambleRpcDescr(::rpc::RpcDescr& envelope);
/// Leaves an envelope without that mark as it is.
void unscrambleRpcDescr(::rpc::RpcDescr& envelope);

/// The data of an answer's envelope; null, with an error in the log, when there is none.
std::unique_ptr<BufferInputZeroStream> parseRpcAnswer(cstl::Bytes answer);

/// Whether an envelope's data is the server's report of an error.
bool isServerException(cstl::Bytes data);

/// The same for a whole answer. An unusable one is logged, and is no error.
bool isServerError(cstl::Bytes answer);

} // namespace net::proto
