#pragma once

#include "game/social/FacebookImpl.h"

namespace social {

/// This platform has no social network. Every sign-in ends disconnected, and invitations and posts are
/// reported as sent, because scripts wait for just these answers.
class TizenFacebookImpl : public FacebookImpl {
public:
    void setConnectionListener(ConnectionListener* listener) override { _listener = listener; }

    void login(char const*, bool) override { logout(); }

    void logout() override {
        if (_listener) {
            _listener->onConnectionStateChanged(ConnectionState::Disconnected, nullptr);
        }
    }

    void loadPersonalData(SocialDataLoader*) override {}
    void loadFriends(SocialDataLoader*) override {}

    void inviteFriends(void const*, char const*, InvitationListener* listener, char const*) override {
        listener->onInvitationSuccess();
    }

    void postMessage(Post const&, PostListener* listener) override { listener->onMessagePosted(true); }

protected:
    ConnectionListener* _listener = nullptr;
};

} // namespace social
