/*
 * Follows events from C++ to the Lua functions registered for them. Posted events, and the answers
 * to asynchronous requests, wait until the manager's update, which raises them on the updating
 * thread; a direct call on the handler raises its event at once. The fixture's listeners turn what
 * they hear into lines of text, and a test compares these lines after the updates it has made.
 * Other tests count callbacks per update, to show that a callback which asks again can't keep a
 * single update busy.
 */
#include "game/input/KeyboardManager.h"
#include "game/input/KeyboardSignals.h"
#include "game/luabind/LuaBindings.h"
#include "game/net/PostToScripts.h"
#include "game/net/http/AsyncSendQueue.h"
#include "net/core/drivers/PosixTcp.h"
#include "tests/support/links/LinkAcceptor.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"

#include <thread>

namespace {

class EventHandler : public testing::Test {
protected:
    EventHandler() {
        // Each event becomes one line: the tag or name, then the arguments. The count comes from
        // select("#"), so nil arguments are kept, and loginCallback(true, "id", nullptr) gives
        // "onLoginCallback true id nil". An object reads "handle" while it is alive and "true"
        // once its pointer is null. The last object heard stays in the global "kept", where a test
        // can look at it after the event is over.
        EXPECT_TRUE(lua.run(R"(
            handler = net.Manager.instance():getLuaEventHandler()
            heard = {}
            function listen(name, tag)
                handler:registerListener(name, luax.Object(function(...)
                    local words = { tag or name }
                    for index = 1, select("#", ...) do
                        local value = select(index, ...)
                        words[index + 1] = type(value) == "userdata" and tostring(isVoidPtrNull(value) or "handle")
                            or tostring(value)
                        kept = type(value) == "userdata" and value or kept
                    end
                    table.insert(heard, table.concat(words, " "))
                end))
            end)"));
    }

    // Joins the lines with "; " and empties the list, so the next check sees only newer events. If
    // the texts differ, the assertion's message is the text really heard. The expected text is
    // pasted between single quotes and so must not contain one.
    testing::AssertionResult hasHeard(std::string const& lines) {
        return lua.run("local text = table.concat(heard, '; ') heard = {} assert(text == '" + lines +
                       "', text)");
    }

    // The Lua host is declared first and so is destroyed last: the manager, whose handler holds
    // Lua functions, goes while Lua is still there. All three members exist before the
    // constructor's script asks for the manager.
    support::LuaHost lua{registerLuaBindings};
    cstl::ScopedSingleton<net::Manager> manager;
    net::LuaEventHandler& handler = *manager->getLuaEventHandler();
};

} // namespace

TEST_F(EventHandler, RaisesWhatAnyThreadPostsInTheNextUpdateAndInOrder) {
    ASSERT_TRUE(lua.run(R"(
        for name in ("onLoginCallback onProductCallback onProductFailedCallback onPurchaseCallback onAwake " ..
                     "onKeyboardHide onNameWasRemoved"):gmatch("%S+") do
            listen(name)
        end)"));
    using Handler = net::LuaEventHandler;
    // The thread is joined before the test posts anything itself, so the expected order is fixed
    // although two threads post.
    std::thread([&] {
        net::postToScripts([&] { handler.loginCallback(true, "id", nullptr); });
        net::postToScripts(&Handler::productCallback, cstl::RefPtr<monetizationHelper::RpcProductMessage>());
        net::postToScripts(&Handler::productFailedCallback);
        // No listener has this name, so the event passes without a line and without disturbing its
        // neighbours.
        net::postToScripts(&Handler::onConnected);
    }).join();
    net::postToScripts([&] { handler.purchaseCallback("gems", false, "receipt"); });
    net::postToScripts(&Handler::onAwake, 90u);
    cstl::ScopedSingleton<input::KeyboardManager> const keyboard;
    // Both signals reach the scripts as onKeyboardHide. The listener called onNameWasRemoved stays
    // silent, which is why the expected text ends with the same word twice.
    input::onHideKeyboard.emit();
    input::onNameWasRemoved.emit();
    // Nothing may be heard before the update, not even what this thread has posted.
    EXPECT_TRUE(hasHeard(""));
    manager->update();
    EXPECT_TRUE(
        hasHeard("onLoginCallback true id nil; onProductCallback nil; onProductFailedCallback; "
                 "onPurchaseCallback gems false receipt; onAwake 90; onKeyboardHide; onKeyboardHide"));
}

// The callback makes the same request again, up to a limit of nine. If a refusal were answered on
// the spot, or within the same update, the count would run on to 9; instead it has to read 1 after
// the first update and 2 after the second.
TEST_F(EventHandler, ARequestFromACallbackThatIsRefusedAtOnceIsAnsweredInTheNextUpdate) {
    for (std::string const request :
         {"net.http.FileLoader:new_local('no host', 80, 'x'):loadAsync('a', callback)",
          "net.http.FileLoader:new_local('no host', 80, 'x'):loadAndSaveAsync('a', callback, 0)",
          "net.proto.Service:new_local('no host', 80, 'x'):rpcFuncCallAsync(nil, 'a', callback)"}) {
        // The callback also listens for onServerReturnedError, so a failure told in both ways
        // would be counted twice. "attempts" and "callback" are globals, because the later chunks
        // and the request text need them.
        ASSERT_TRUE(lua.run(
            "attempts = 0 "
            "callback = luax.Object(function() "
            "attempts = attempts + 1 if attempts < 9 then " +
            request + " end end) handler:registerListener('onServerReturnedError', callback) " + request));
        for (char const* const attempts : {"1", "2"}) {
            manager->update();
            EXPECT_TRUE(lua.run(std::string("assert(attempts == ") + attempts + ", attempts)")) << request;
        }
        // One answer is still waiting. With the count at 9 its callback raises it to 10 and asks
        // no more, so nothing is carried over to the next kind of request.
        EXPECT_TRUE(lua.run("attempts = 9"));
        manager->update();
    }
}

TEST_F(EventHandler, AnAnswerThatComesDuringACallbackWaitsForTheNextUpdate) {
    cstl::ScopedSingleton<net::http::AsyncSendQueue> const queue(3u);
    support::LinkAcceptor const server(
        net::core::drivers::createPosixTcpServer(true, 8, 0, 0, true, net::core::getDefaultPool()),
        [](net::core::LinkPtr const& link, std::string const&) {
            // The same one-byte answer serves the file request and the online check.
            link->send(cstl::asBytes("HTTP/1.0 200 OK\r\nContent-Length: 1\r\n\r\n1"));
        });
    lua.setGlobal("port", server.port());
    // "callback" is declared before ask() and filled in after it, so that the two can refer to
    // each other. The first ask() runs outside an update. Later ones run inside the callback, and
    // although their file has come by the time it returns, the count may rise by only one per
    // update.
    ASSERT_TRUE(lua.run(R"(
        local service = net.proto.Service:new('127.0.0.1', port, 'x')
        local files = net.http.FileLoader:new('127.0.0.1', port, 'x')
        local callback
        attempts = 0
        function ask()
            if attempts < 9 then
                files:loadAsync('a', callback)
                -- This waits until the file has come.
                assert(service:checkOnline())
            end
        end
        callback = luax.Object(function()
            attempts = attempts + 1
            ask()
        end)
        ask())"));
    for (char const* const attempts : {"1", "2"}) {
        manager->update();
        EXPECT_TRUE(lua.run(std::string("assert(attempts == ") + attempts + ", attempts)"));
    }
}

TEST_F(EventHandler, KillsAnEventsHandleEvenWhileThePosterHoldsTheObject) {
    ASSERT_TRUE(lua.run("listen('onProductCallback') listen('inputText')"));
    auto const products = cstl::makeRef<monetizationHelper::RpcProductMessage>();
    auto const text = cstl::makeRef<input::TextMessage>(cstl::StringDC<unsigned short>());

    net::postToScripts(&net::LuaEventHandler::productCallback, products);
    manager->update();
    // The test still holds the object, so the null pointer comes from the end of the event and not
    // from the object's destruction. A script that keeps the handle finds it dead.
    EXPECT_TRUE(lua.run("assert(isVoidPtrNull(kept))"));
    net::postToScripts(&net::LuaEventHandler::inputText, text);
    manager->update();
    EXPECT_TRUE(lua.run("assert(isVoidPtrNull(kept) and not getmetatable(kept))"));
    // Both handles were alive while their listeners ran.
    EXPECT_TRUE(hasHeard("onProductCallback handle; inputText handle"));
    // One reference each, the test's own, so the events have given theirs back.
    EXPECT_EQ(products->getRefCount() + text->getRefCount(), 2u);
}

TEST_F(EventHandler, ItsManagerKeepsTheBackgroundGraceTime) {
    EXPECT_EQ(manager->getBackgroundGraceTime(), 8);
    EXPECT_TRUE(lua.run("net.Manager.instance():setBackgroundGraceTime(20.9)"));
    // The fraction is cut off, not rounded: 20.9 gives 20.
    EXPECT_EQ(manager->getBackgroundGraceTime(), 20);
}

TEST_F(EventHandler, KeepsOneListenerForEachName) {
    support::LogCapture log;
    // Names are case-sensitive: "onlogincallback" is a listener of its own, hears nothing and
    // causes no warning. Registering a name twice warns and lets the newer function win. The
    // onAwake listener removes itself and collects garbage while it runs, and must still reach its
    // last line. The two long names differ only in their 64th character, and removing the second
    // draws no warning. A value that isn't a function is reported in the log and does not stop the
    // script.
    ASSERT_TRUE(lua.run(R"(
        listen("onlogincallback")
        listen("onLoginCallback", "old")
        listen("onLoginCallback", "new")
        handler:loginCallback(false, "a", "b")

        handler:registerListener("onAwake", luax.Object(function()
            handler:unregisterListener("onAwake")
            collectgarbage()
            table.insert(heard, "once")
        end))
        listen(string.rep("n", 63) .. "1")
        handler:unregisterListener(string.rep("n", 63) .. "2")
        handler:unregisterListener(nil)
        handler:registerListener("onConnected", luax.Object(5)))"));
    handler.onAwake(1);
    // The listener has removed itself during the first call, so this one finds nobody and "once"
    // is heard a single time.
    handler.onAwake(2);
    EXPECT_TRUE(hasHeard("new false a b; once"));
    EXPECT_EQ(
        log.texts(ovs::MSG_WARNING),
        std::vector<std::string>({"registerListener('onLoginCallback'): listener is already registered!",
                                  "unregisterListener('<NULL>'): listener is not registered!",
                                  "Wrong value type: function(required) != number(current)"}));
}
