/*
 * Maps a code to fixed words; the strings are literals, so the pointer stays valid for the whole
 * run and nobody frees it.
 */
#include "platform/base/Result.h"

namespace Tizen {

char const* GetErrorMessage(result code) {
    switch (code) {
    case Result::Success:
        return "success";
    case Result::ObjectNotFound:
        return "object not found";
    case Result::InvalidState:
        return "invalid state";
    case Result::DeviceUnavailable:
        return "device unavailable";
    case Result::IoError:
        return "input/output error";
    case Result::FileNotFound:
        return "file not found";
    case Result::EndOfFile:
        return "end of file";
    case Result::InvalidArgument:
        return "invalid argument";
    case Result::OutOfRange:
        return "out of range";
    case Result::InvalidFormat:
        return "invalid format";
    case Result::KeyAlreadyExists:
        return "key already exists";
    case Result::KeyNotFound:
        return "key not found";
    // Takes `Failure` itself and also any number without a case of its own, so the answer is never
    // null.
    default:
        return "failure";
    }
}

} // namespace Tizen
