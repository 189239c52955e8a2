/*
 * Keeps the state of the session, passes the scripts' requests to the back-end and brings its
 * answers back. A request stores its callback before it calls the back-end, which may answer
 * inside that call. The answer reaches an `on...` handler, which records what it brought and posts
 * a second step; only that step runs the Lua callback. The step reads the callback from its member
 * when it runs, so it uses whichever is set by then. Loading and inviting need a connected
 * session, but posting doesn't.
 */
#include "game/social/Facebook.h"

#include "game/net/events/EventQueue.h"
#include "game/social/ExpandText.h"
#include "ovs/Log.h"

namespace social {
namespace {

constexpr char const* logChannel = "facebook";

char const* asText(bool value) {
    return value ? "true" : "false";
}

// An empty callback is normal here, since scripts may not have set one or `resetLuaCallbacks` may
// have cleared it; then the event is only logged.
void logAndCall(char const* message, luax::Function const& callback) {
    OVS_LOG_REPORT(logChannel) << message;
    if (callback) {
        callback.call();
    }
}

} // namespace

Facebook::Facebook(std::unique_ptr<FacebookImpl> impl) : _impl(std::move(impl)) {
    _friends.setCapacity(friendsCapacity);
    OVS_LOG_REPORT(logChannel) << "() managed creating";
    _impl->setConnectionListener(this);
}

Facebook::~Facebook() {
    // `_impl` is declared before the user data and the callbacks, so without this it would be
    // destroyed after them, though it holds pointers to this object as its listener.
    _impl.reset();
    OVS_LOG_REPORT(logChannel) << "~() managed destroyed";
}

void Facebook::login(char const* appId, bool allowDialog, luax::Function const& callback) {
    OVS_LOG_REPORT(logChannel) << "login() requested; appId: " << appId
                               << "; allowDialog: " << asText(allowDialog);
    // Must come before the back-end's `login`, which may answer inside the call; set afterwards,
    // it would overwrite that answer. With the Tizen back-end the state is already `Disconnected`
    // when the call returns. Leaving `Connected` here also makes the next `Connected` count as a
    // new sign-in.
    _state = ConnectionState::Connecting;
    _loginCallback = callback;
    _impl->login(appId, allowDialog);
}

void Facebook::logout() {
    OVS_LOG_REPORT(logChannel) << "logout() requested";
    _state = ConnectionState::Disconnected;
    _impl->logout();
}

bool Facebook::_admit(char const* request) const {
    OVS_LOG_REPORT(logChannel) << request << "() requested";
    if (!isLoggedIn()) {
        OVS_LOG_ERROR(logChannel) << request << "() failed: not logged in";
    }
    return isLoggedIn();
}

void Facebook::loadPersonalData(luax::Function const& callback) {
    if (_admit("loadPersonalData")) {
        // Replaced only once the request is admitted, so a refused request leaves the callback of
        // an earlier one in place.
        _personalDataCallback = callback;
        _impl->loadPersonalData(this);
    }
}

void Facebook::loadFriends(luax::Function const& callback) {
    if (_admit("loadFriends")) {
        _friendsCallback = callback;
        _impl->loadFriends(this);
    }
}

void Facebook::inviteFriends(void const* recipients, char const* text, luax::Function const& callback,
                             char const* data) {
    if (_admit("inviteFriends")) {
        _invitationCallback = callback;
        _impl->inviteFriends(recipients, text, this, data);
    }
}

void Facebook::postMessage(PostTemplate const& keys, luax::Table const& params,
                           luax::Object const& callback) {
    OVS_LOG_REPORT(logChannel) << "postMessage() requested: showDialog: " << asText(keys.showDialog)
                               << "; targetId: " << keys.targetId;
    _messagePostedCallback = callback.toFunction();

    auto const expand = [&](char const* key) { return expandText(key, params, _personalData); };
    // The post carries bare pointers into these four strings, so they must stay alive until the
    // back-end's call returns. The plain texts are passed on as they are, without a language
    // lookup or tags.
    auto const message = expand(keys.message);
    auto const second = expand(keys.furtherTexts[0]);
    auto const third = expand(keys.furtherTexts[1]);
    auto const fourth = expand(keys.furtherTexts[2]);
    _impl->postMessage({.showDialog = keys.showDialog,
                        .targetId = keys.targetId,
                        .message = message.data(),
                        .plainTexts = {keys.plainTexts[0], keys.plainTexts[1]},
                        .furtherTexts = {second.data(), third.data(), fourth.data()}},
                       this);
}

// Drops the references to Lua functions but leaves the session and its data alone. Steps that were
// posted earlier still run, find no callback and just log.
void Facebook::resetLuaCallbacks() {
    OVS_LOG_REPORT(logChannel) << "resetLuaCallbacks()";
    for (luax::Function* callback : {&_loginCallback, &_disconnectCallback, &_personalDataCallback,
                                     &_friendsCallback, &_invitationCallback, &_messagePostedCallback}) {
        callback->reset();
    }
}

void Facebook::onConnectionStateChanged(ConnectionState state, char const* invitationPayload) {
    OVS_LOG_REPORT(logChannel) << "onConnectionStateChanged() event; state: " << state
                               << "; invitationPayload: " << asText(invitationPayload != nullptr);
    // Kept for the login callback, which runs later, when the back-end's text may be gone. Null
    // becomes an empty text, and a payload of 300 bytes keeps its first 254. Every state change
    // replaces it.
    _invitationPayload =
        std::string_view(invitationPayload ? invitationPayload : "").substr(0, maxPayloadLength);

    // Must be read before `_state` changes. Only a change to `Connected` posts the login step, so
    // a repeated `Connected` is silent, whereas each `Disconnected` is posted, even after `logout`
    // has already set that state.
    bool const wasLoggedIn = isLoggedIn();
    _state = state;
    if (isLoggedIn() && !wasLoggedIn) {
        net::postToScripts([this] { useLoginCallback(); });
    }
    if (_state == ConnectionState::Disconnected) {
        net::postToScripts([this] { useDisconnectCallback(); });
    }
}

void Facebook::onPersonalDataLoaded(SocialNetworkUser const& user) {
    OVS_LOG_REPORT(logChannel) << "onPersonalDataLoaded() event; id: " << user.id.data()
                               << "; appInstalled: " << asText(user.appInstalled);
    // Stored before the step is posted, so the script's callback finds the new data; `postMessage`
    // fills its tags from it too.
    _personalData = user;
    net::postToScripts([this] { usePersonalDataCallback(); });
}

void Facebook::onFriendsLoaded() {
    OVS_LOG_REPORT(logChannel) << "onFriendsLoaded() event";
    net::postToScripts([this] { useFriendsCallback(); });
}

void Facebook::onInvitationSuccess() {
    OVS_LOG_REPORT(logChannel) << "onInvitationSuccess() event";
    net::postToScripts([this] { useInvitationCallback(); });
}

void Facebook::onMessagePosted(bool success) {
    OVS_LOG_REPORT(logChannel) << "onMessagePosted() event: " << asText(success);
    // The result travels in the closure because no member keeps it; two posts answered in a row
    // each report their own.
    net::postToScripts([this, success] { messagePostedCallback(success); });
}

void Facebook::useLoginCallback() {
    OVS_LOG_REPORT(logChannel) << "useLoginCallback(): " << asText(isLoggedIn());
    // Taken out first, since it may start the next sign-in.
    if (luax::Function const callback = std::exchange(_loginCallback, {})) {
        // Passes the state of this moment, not of the sign-in: if the connection was lost before
        // this step ran, the script gets false.
        callback.call(isLoggedIn(), _invitationPayload.c_str());
    }
}

void Facebook::useDisconnectCallback() {
    logAndCall("useDisconnectCallback()", _disconnectCallback);
}

void Facebook::usePersonalDataCallback() {
    logAndCall("usePersonalDataCallback()", _personalDataCallback);
}

void Facebook::useFriendsCallback() {
    logAndCall("useFriendsCallback()", _friendsCallback);
}

void Facebook::useInvitationCallback() {
    logAndCall("useInvitationCallback()", _invitationCallback);
}

void Facebook::messagePostedCallback(bool success) {
    OVS_LOG_REPORT(logChannel) << "messagePostedCallback(): " << asText(success);
    if (_messagePostedCallback) {
        _messagePostedCallback.call(success);
    }
}

} // namespace social
