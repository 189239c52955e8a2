#pragma once

#include "crt/Component.h"
#include "game/social/TizenFacebookImpl.h"
#include "luax/Function.h"
#include "luax/Table.h"

#include <memory>

namespace social {

/// The scripts' session with the social network. The network manager holds the component, and runs the
/// callbacks in its next update, never inside their request. UI thread only.
///
/// The login callback is used once; the others stay until they are replaced.
class Facebook final : public crt::Component<Facebook>,
                       private ConnectionListener,
                       private SocialDataLoader,
                       private InvitationListener,
                       private PostListener {
public:
    static constexpr char const* componentName = "Facebook";

    /// `callback(isLoggedIn, invitationPayload)` runs once the state has become connected. A sign-in that
    /// fails runs only the disconnect callback.
    void login(char const* appId, bool allowDialog, luax::Function const& callback);
    void logout();
    void setDisconnectCallback(luax::Function const& callback) { _disconnectCallback = callback; }
    bool isLoggedIn() const { return _state == ConnectionState::Connected; }

    // Without a session these three log an error and drop their callback.
    void loadPersonalData(luax::Function const& callback);
    void loadFriends(luax::Function const& callback);
    void inviteFriends(void const* recipients, char const* text, luax::Function const& callback,
                       char const* data);

    SocialNetworkUser& personal_data() { return _personalData; }
    uint32_t getFriendsCount() const { return _friends.size(); }
    /// Null beyond the count.
    SocialNetworkUser* getFriend(uint32_t index) {
        return index < _friends.size() ? &_friends[index] : nullptr;
    }

    /// Fills the keys' texts from `params` (see `expandText`). `callback(success)` follows.
    void postMessage(PostTemplate const& keys, luax::Table const& params, luax::Object const& callback);

    void resetLuaCallbacks();

private:
    friend Component;

    static constexpr uint32_t friendsCapacity = 2048;
    static constexpr size_t maxPayloadLength = 254;

    explicit Facebook(std::unique_ptr<FacebookImpl> impl = std::make_unique<TizenFacebookImpl>());
    ~Facebook();

    /// Logs the request, and its failure.
    bool _admit(char const* request) const;

    void onConnectionStateChanged(ConnectionState state, char const* invitationPayload) override;
    void onPersonalDataLoaded(SocialNetworkUser const& user) override;
    Friends& getFriendsStorage() override { return _friends; }
    void onFriendsLoaded() override;
    void onInvitationSuccess() override;
    void onMessagePosted(bool success) override;

    void useLoginCallback();
    void useDisconnectCallback();
    void usePersonalDataCallback();
    void useFriendsCallback();
    void useInvitationCallback();
    void messagePostedCallback(bool success);

    std::unique_ptr<FacebookImpl> _impl;
    ConnectionState _state = ConnectionState::Disconnected;
    SocialNetworkUser _personalData;
    Friends _friends;
    std::string _invitationPayload;

    luax::Function _loginCallback;
    luax::Function _disconnectCallback;
    luax::Function _personalDataCallback;
    luax::Function _friendsCallback;
    luax::Function _invitationCallback;
    luax::Function _messagePostedCallback;
};

} // namespace social
