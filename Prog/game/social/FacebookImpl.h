#pragma once

#include "game/social/SocialNetworkUser.h"

namespace social {

enum class ConnectionState : int32_t { Connected, Connecting, Disconnected };

class ConnectionListener {
public:
    /// `invitationPayload` may be null.
    virtual void onConnectionStateChanged(ConnectionState state, char const* invitationPayload) = 0;

protected:
    ~ConnectionListener() = default;
};

class SocialDataLoader {
public:
    virtual void onPersonalDataLoaded(SocialNetworkUser const& user) = 0;
    /// For the back-end to fill before it calls `onFriendsLoaded`.
    virtual Friends& getFriendsStorage() = 0;
    virtual void onFriendsLoaded() = 0;

protected:
    ~SocialDataLoader() = default;
};

class InvitationListener {
public:
    virtual void onInvitationSuccess() = 0;

protected:
    ~InvitationListener() = default;
};

class PostListener {
public:
    virtual void onMessagePosted(bool success) = 0;

protected:
    ~PostListener() = default;
};

/// A message for somebody's wall. Any text may be null.
template <class Char>
struct BasicPost {
    bool showDialog;
    char const* targetId;
    Char const* message;
    char const* plainTexts[2];
    Char const* furtherTexts[3];
};

/// As scripts describe it, with the keys of language texts.
using PostTemplate = BasicPost<char>;
/// As it is sent.
using Post = BasicPost<utils::Utf16>;

/// The platform's way to the social network. Texts last only for the call. It answers on the UI thread,
/// possibly inside the request.
class FacebookImpl {
public:
    virtual ~FacebookImpl() = default;

    virtual void setConnectionListener(ConnectionListener* listener) = 0;
    virtual void login(char const* appId, bool allowDialog) = 0;
    virtual void logout() = 0;
    virtual void loadPersonalData(SocialDataLoader* loader) = 0;
    virtual void loadFriends(SocialDataLoader* loader) = 0;
    virtual void inviteFriends(void const* recipients, char const* text, InvitationListener* listener,
                               char const* data) = 0;
    virtual void postMessage(Post const& post, PostListener* listener) = 0;
};

} // namespace social
