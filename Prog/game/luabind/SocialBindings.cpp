/*
 * Registers two namespaces in separate steps: gameSocial with the Game Center login, and social
 * with the Facebook client, its user records and dates. Scripts reach Facebook through instance
 * and get users from it. A user's texts are read through methods, its other values as fields.
 */
#include "game/gameSocial/Social.h"
#include "game/social/Facebook.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using social::DateTime;
using social::Facebook;
using User = social::SocialNetworkUser;

namespace {

// Text is a pointer to a member of User, so each instantiation is a getter of its own:
// textOf<&User::id> returns self.id.data(). The member needs a data function; country_code
// converts to a pointer directly and has its own lambda.
template <auto Text>
auto textOf(User const& self) {
    return (self.*Text).data();
}

User* getFriend(Facebook& self, int index) {
    // Friends are counted from 0, so a negative index gives null without asking Facebook. The
    // upper end is left to Facebook::getFriend.
    return index >= 0 ? self.getFriend(index) : nullptr;
}

// Packs the flat argument list of the scripts into one request. The message key comes first, then
// the two plain texts, and the second to fourth keys go into furtherTexts. Most parameters share
// one type, so swapping two of them would still compile but mix up the texts.
void postMessage(Facebook& self, bool showDialog, char const* targetId, char const* messageKey,
                 char const* firstPlainText, char const* secondPlainText, char const* secondKey,
                 char const* thirdKey, char const* fourthKey, luax::Table const& params,
                 luax::Object const& callback) {
    // Designated initializers must follow the order in which the struct declares its fields.
    self.postMessage({.showDialog = showDialog,
                      .targetId = targetId,
                      .message = messageKey,
                      .plainTexts = {firstPlainText, secondPlainText},
                      .furtherTexts = {secondKey, thirdKey, fourthKey}},
                     params, callback);
}

} // namespace

void registerGameSocialBindings(lua_State* state) {
    Namespace(state, "gameSocial")
        .beginClass<gameSocial::Social>("Social")
        .singleton("instance")
        .method<&gameSocial::Social::loginGameCenter>("loginGameCenter");
}

void registerSocialBindings(lua_State* state) {
    Namespace space(state, "social");
    space.constant("UNDEFINED_GENDER", social::UNDEFINED_GENDER)
        .constant("FEMALE", social::FEMALE)
        .constant("MALE", social::MALE);

    space.beginClass<DateTime>("DateTime")
        .field<&DateTime::year>("year")
        .field<&DateTime::month>("month")
        .field<&DateTime::day>("day")
        .field<&DateTime::defined>("defined");

    // The gender field goes with the gender constants registered above.
    space.beginClass<User>("SocialNetworkUser")
        .field<&User::gender>("gender")
        .field<&User::birth_date>("birth_date")
        .field<&User::appInstalled>("appInstalled")
        .method<&textOf<&User::id>>("id")
        .method<&textOf<&User::link>>("link")
        .method<&textOf<&User::image_url>>("image_url")
        .method("country_code", [](User const& self) -> char const* { return self.country_code; })
        .method<&textOf<&User::first_name>>("first_name")
        .method<&textOf<&User::last_name>>("last_name");

    // instance is bound as a plain function here, not through singleton as for gameSocial::Social.
    space.beginClass<Facebook>("Facebook")
        .function<&Facebook::instance>("instance")
        .method<&Facebook::login, NilAllowed>("login")
        .method<&Facebook::logout>("logout")
        .method<&Facebook::setDisconnectCallback, NilAllowed>("setDisconnectCallback")
        .method<&Facebook::isLoggedIn>("isLoggedIn")
        .method<&Facebook::loadPersonalData, NilAllowed>("loadPersonalData")
        .method<&Facebook::personal_data>("personal_data")
        .method<&Facebook::loadFriends, NilAllowed>("loadFriends")
        .method<&Facebook::getFriendsCount>("getFriendsCount")
        .method<&getFriend>("getFriend")
        .method<&Facebook::inviteFriends, NilAllowed>("inviteFriends")
        .method<&postMessage, NilAllowed>("postMessage");
}
