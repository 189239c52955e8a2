/*
 * Keeps a request and its callback together, with the serial of the script state they were made
 * in, to recognise a restart in between.
 */
#include "game/net/proto/LuaAsyncArg.h"

#include "game/net/http/AsyncRequest.h"
#include "lua/system/System.h"

namespace net::proto {

LuaAsyncArg::LuaAsyncArg(std::unique_ptr<http::AsyncRequest> request, luax::Object callback)
    : request(std::move(request)), _callback(std::move(callback)), _stateSerial(lua::system::stateSerial()) {}

// Defined here because deleting the request needs its full type, which the header only declares.
LuaAsyncArg::~LuaAsyncArg() = default;

std::optional<luax::Function> LuaAsyncArg::takeCallback() {
    // Moved out before the check, so that an outdated callback too is released here, on the UI
    // thread.
    luax::Function callback = std::move(_callback);
    if (_stateSerial != lua::system::stateSerial()) {
        return std::nullopt;
    }
    return callback;
}

LuaAsyncArgDeleteLater::LuaAsyncArgDeleteLater(std::unique_ptr<http::AsyncRequest> request)
    : request(std::move(request)) {}

LuaAsyncArgDeleteLater::~LuaAsyncArgDeleteLater() = default;

} // namespace net::proto
