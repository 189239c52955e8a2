#include "game/gameSocial/Social.h"

#include "game/net/PostToScripts.h"
#include "ovs/Log.h"

namespace gameSocial {
namespace {

void postFailure() {
    net::postToScripts(&net::LuaEventHandler::rpc_loginCallback, false, "", "");
}

} // namespace

bool Social::loginGameCenter() {
    if (!social::Connector::isAvailable()) {
        OVS_LOG_ERROR("Social") << "GameCenter not available";
        postFailure();
        return false;
    }
    if (!_connector) {
        _connector = social::Connector::create();
    }
    _connector->login(*this);
    return true;
}

void Social::onLoginResult(int result) {
    if (result == signedIn) {
        net::postToScripts(&net::LuaEventHandler::rpc_loginCallback, true, _connector->getPlayerId(),
                           _connector->getPlayerName());
    } else {
        postFailure();
    }
}

} // namespace gameSocial
