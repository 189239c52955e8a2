/*
 * Runs scripts against the bindings in this process, with fake networks that answer inside the
 * call itself. The script's callbacks hear of it only when net::Manager::update() runs, so the
 * tests compare what was heard around each update. Text expansion is tested by itself, with
 * parameters taken from a Lua table.
 */
#include "game/gameSocial/Social.h"
#include "game/luabind/LuaBindings.h"
#include "game/net/Manager.h"
#include "game/social/ExpandText.h"
#include "game/social/Facebook.h"
#include "tests/support/lua_host/LuaHost.h"

namespace {

using namespace social;

// Last name, link and country stay unset, so a script reads nil, nil and "ZZ" for them.
SocialNetworkUser makeAnna() {
    SocialNetworkUser user;
    user.gender = FEMALE;
    user.id = "17";
    user.first_name = reinterpret_cast<utils::Utf16 const*>(u"Анна");
    return user;
}

/// A network that lets everybody in.
struct OpenNetwork : TizenFacebookImpl {
    void login(char const*, bool) override {
        // 300 characters are sent and the script hears 254, which shows where the payload is cut.
        _listener->onConnectionStateChanged(ConnectionState::Connected, std::string(300, 'p').c_str());
    }

    void loadPersonalData(SocialDataLoader* loader) override { loader->onPersonalDataLoaded(makeAnna()); }

    void loadFriends(SocialDataLoader* loader) override {
        loader->getFriendsStorage().push_back(SocialNetworkUser());
        loader->onFriendsLoaded();
    }
};

TEST(Social, ASignedInScriptReadsTheProfileAndTheFriends) {
    support::LuaHost lua(registerLuaBindings);
    // The fake has to be in before net::Manager exists, which by itself is enough to bring up
    // Facebook, as the next test shows. The manager also keeps it alive after componentTerm(), so
    // the pointer can be used further down.
    Facebook* const facebook = Facebook::componentInit(std::make_unique<OpenNetwork>());
    cstl::ScopedSingleton<net::Manager> const network;
    Facebook::componentTerm();

    // The login callback sets heard and the others append to it, so the final string proves their
    // order as well.
    ASSERT_TRUE(lua.run(R"(
        facebook = social.Facebook.instance()
        heard = ""
        local function note(word) return luax.Object(function() heard = heard .. word end) end
        facebook:setDisconnectCallback(note("gone"))
        facebook:login("app", false, luax.Object(function(isIn, payload) heard = tostring(isIn) .. #payload end))
        facebook:loadPersonalData(note(" me"))
        facebook:loadFriends(note(" friends"))
        facebook:inviteFriends(nil, "come", note(" invited"), nil))"));
    network->update();
    // Assigning birth_date copies it: the friend keeps 1990 after the other year is changed to
    // 2000.
    EXPECT_TRUE(lua.run(R"(
        assert(heard == "true254 me friends invited", heard)
        local me, friend = facebook:personal_data(), facebook:getFriend(0)
        assert(me.gender == social.FEMALE and me:id() == "17" and me:link() == nil and me:country_code() == "ZZ")
        assert(utils.utf16Toutf8(me:first_name()) == "Анна" and me:last_name() == nil)
        assert(facebook:getFriendsCount() == 1 and not facebook:getFriend(1) and not facebook:getFriend(-1))
        me.birth_date.year = 1990
        friend.birth_date = me.birth_date
        me.birth_date.year = 2000
        assert(friend.birth_date.year == 1990)
        heard = ""
        facebook:logout())"));
    // The logout's disconnect event is still waiting; with the callbacks reset before update(),
    // "gone" is not heard.
    facebook->resetLuaCallbacks();
    network->update();
    EXPECT_TRUE(lua.run("assert(heard == '' and not facebook:isLoggedIn())"));
}

TEST(Social, ASignInFromTheDisconnectCallbackIsAnsweredInTheNextUpdate) {
    support::LuaHost lua(registerLuaBindings);
    cstl::ScopedSingleton<net::Manager> const network;
    // The script's own try() makes attempts 1. Each update then runs the callback once, giving 2
    // and 3, as the login made inside it is answered an update later. The limit of 9 ends the loop
    // should it be answered at once.
    ASSERT_TRUE(lua.run(R"(
        attempts = 0
        local facebook = social.Facebook.instance()
        function try()
            attempts = attempts + 1
            if attempts < 9 then
                facebook:login("app", false, luax.Object(nil))
            end
        end
        facebook:setDisconnectCallback(luax.Object(try))
        try())"));
    network->update();
    EXPECT_TRUE(lua.run("assert(attempts == 2, attempts)"));
    network->update();
    EXPECT_TRUE(lua.run("assert(attempts == 3, attempts)"));
}

/// A game centre that refuses the first sign-in.
struct GameCentre final : Connector {
    void login(Listener& listener) override {
        // Hands out 0 the first time and signedIn from then on.
        listener.onLoginResult(std::exchange(result, Listener::signedIn));
    }
    char const* getPlayerName() const override { return "Anna"; }
    char const* getPlayerId() const override { return "17"; }

    int result = 0;
};

TEST(Social, TheScriptsHearWhatTheGameCentreAnswers) {
    support::LuaHost lua(registerLuaBindings);
    cstl::ScopedSingleton<net::Manager> const network;
    cstl::ScopedSingleton<gameSocial::Social> const centre;
    Connector::makeConnector = [] { return cstl::RefPtr<Connector>(new GameCentre); };
    ASSERT_TRUE(lua.run(R"(
        heard = ""
        net.Manager.instance():getLuaEventHandler():registerListener("onLoginCallback", luax.Object(function(isIn, id, name)
            heard = heard .. tostring(isIn) .. id .. name .. ";"
        end))
        local centre = gameSocial.Social.instance()
        assert(centre:loginGameCenter() and centre:loginGameCenter())
        assert(heard == ""))"));
    // The factory is static and would otherwise outlast the test.
    Connector::makeConnector = nullptr;
    network->update();
    EXPECT_TRUE(lua.run("assert(heard == 'false;true17Anna;', heard)"));
}

TEST(Social, TagsAreReplacedWithinTheLimits) {
    support::LuaHost lua(registerLuaBindings);
    luax::Table const params(lua.evaluate(R"({ x = "7", wide = utils.utf8Toutf16("Ж"), long = ("y"):rep(99),
                                               number = 5, other = math.Vector2.new_local() })"));
    // The fb_ tags vanish when they have no value, while [unset] and values that aren't text stay
    // as written. A value is cut at 63 characters and the whole at 1023: after 1000 times k,
    // [long] has room for 23 of its y. The gender tag adds the Russian ending for a woman.
    std::pair<std::string, std::u16string> const cases[] = {
        {"[fb_first_name][fb_last_name] won", u"Анна won"},
        {"won[fb_ru_verb_gender_fixup][fb_unknown]]", u"won\u0430]"},
        {"[x][wide][long]", u"7Ж" + std::u16string(63, 'y')},
        {"[number][other][unset][]", u"[number][other][unset][]"},
        {"[" + std::string(40, 't') + "]", u"[" + std::u16string(40, 't') + u"]"},
        {std::string(2000, 'k'), std::u16string(1023, 'k')},
        {std::string(1000, 'k') + "[long]", std::u16string(1000, 'k') + std::u16string(23, 'y')},
    };
    for (auto const& [key, expected] : cases) {
        auto const text = expandText(key.c_str(), params, makeAnna());
        EXPECT_EQ(std::u16string(text.view().begin(), text.view().end()), expected) << key;
    }
}

} // namespace
