#pragma once

#include "cstl/RefObject.h"
#include "luax/Function.h"

#include <memory>
#include <optional>

namespace net::http {
class AsyncRequest;
}

namespace net::proto {

/// Carries a request and the script's callback through the send queue and back to the UI thread, where it is
/// made.
class LuaAsyncArg final : public cstl::RefObject {
public:
    LuaAsyncArg(std::unique_ptr<http::AsyncRequest> request, luax::Object callback);
    ~LuaAsyncArg() override;

    /// For the UI thread, once: afterwards any thread may destroy the record. Nothing when the scripts have
    /// been restarted since the request was made.
    std::optional<luax::Function> takeCallback();

    std::unique_ptr<http::AsyncRequest> const request;
    bool failed = false;

private:
    luax::Function _callback;
    uint32_t _stateSerial;
};

/// The same for a request without a callback.
class LuaAsyncArgDeleteLater final : public cstl::RefObject {
public:
    explicit LuaAsyncArgDeleteLater(std::unique_ptr<http::AsyncRequest> request);
    ~LuaAsyncArgDeleteLater() override;

    std::unique_ptr<http::AsyncRequest> const request;
};

} // namespace net::proto
