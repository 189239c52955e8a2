/*
 * A sign-in runs through one connector, made on first use and kept for later attempts. Its result,
 * or the lack of a service, ends in postAnswer, which passes it to the Lua event handler.
 */
#include "game/gameSocial/Social.h"

#include "game/net/Manager.h"
#include "ovs/Log.h"

namespace gameSocial {
namespace {

void postAnswer(bool isSignedIn, std::string const& playerId = {}, std::string const& playerName = {}) {
    // Captures by value, so the strings don't depend on the caller's references.
    net::postToScripts([=] {
        net::Manager::instance()->getLuaEventHandler()->loginCallback(isSignedIn, playerId.c_str(),
                                                                      playerName.c_str());
    });
}

} // namespace

bool Social::loginGameCenter() {
    if (!social::Connector::isAvailable()) {
        OVS_LOG_ERROR("Social") << "GameCenter not available";
        postAnswer(false);
        return false;
    }
    if (!_connector) {
        _connector = social::Connector::create();
    }
    _connector->login(*this);
    return true;
}

void Social::onLoginResult(int result) {
    // Any other result counts as a failure and reaches the scripts with an empty id and name.
    if (result == signedIn) {
        postAnswer(true, _connector->getPlayerId(), _connector->getPlayerName());
    } else {
        postAnswer(false);
    }
}

} // namespace gameSocial
