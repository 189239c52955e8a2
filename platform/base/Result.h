#pragma once

#include <cstdint>

/// What a platform call answers: zero, or one of the failures in `Tizen::Result`.
using result = std::uint32_t;

namespace Tizen {

namespace Result {
inline constexpr result Success = 0;
inline constexpr result Failure = 0x80000000;
inline constexpr result ObjectNotFound = 0xA0000451;
inline constexpr result InvalidState = 0xA0000452;
inline constexpr result DeviceUnavailable = 0xA0000501;
inline constexpr result IoError = 0xA0000641;
inline constexpr result FileNotFound = 0xA0000642;
inline constexpr result EndOfFile = 0xA0000643;
inline constexpr result InvalidArgument = 0xA0000775;
inline constexpr result OutOfRange = 0xA0000776;
inline constexpr result InvalidFormat = 0xA0000777;
inline constexpr result KeyAlreadyExists = 0xA0000834;
inline constexpr result KeyNotFound = 0xA0000835;
} // namespace Result

constexpr bool IsFailed(result code) {
    return code != Result::Success;
}

/// A few words about `code`, for the log.
char const* GetErrorMessage(result code);

} // namespace Tizen
