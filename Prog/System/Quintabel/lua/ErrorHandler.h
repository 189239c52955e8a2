#pragma once

namespace lua {

/// The channel of the host's and the scripts' messages.
inline constexpr char const* logChannel = "lua";

/// Receives the errors of the host's protected calls.
class ErrorHandler {
public:
    virtual ~ErrorHandler() = default;

    /// `message` includes the traceback.
    virtual void onError(char const* message) = 0;
};

} // namespace lua
