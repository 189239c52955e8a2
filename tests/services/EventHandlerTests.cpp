#include "game/luabind/LuaBindings.h"
#include "game/net/PostToScripts.h"
#include "game/net/chat/LuaEventHandler.h"
#include "game/net/chat/Service.h"
#include "game/net/http/AsyncSendQueue.h"
#include "net/core/drivers/PosixTcp.h"
#include "tests/support/links/LinkAcceptor.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"

#include <future>

namespace {

class EventHandler : public testing::Test {
protected:
    EventHandler() {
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

    testing::AssertionResult hasHeard(std::string const& lines) {
        return lua.run("local text = table.concat(heard, '; ') heard = {} assert(text == '" + lines +
                       "', text)");
    }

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
    std::thread([&] {
        handler.rpc_loginCallback(true, "id", nullptr);
        handler.rpc_productCallback(nullptr);
        handler.rpc_productFailedCallback();
        handler.rpc_onConnected();
    }).join();
    handler.rpc_purchaseCallback("gems", false, "receipt");
    handler.rpc_onAwake(90);
    handler.rpc_onKeyboardHide();
    handler.rpc_onNameWasRemoved();
    EXPECT_TRUE(hasHeard(""));
    manager->update();
    EXPECT_TRUE(
        hasHeard("onLoginCallback true id nil; onProductCallback nil; onProductFailedCallback; "
                 "onPurchaseCallback gems false receipt; onAwake 90; onKeyboardHide; onKeyboardHide"));
}

TEST_F(EventHandler, ARequestFromACallbackThatIsRefusedAtOnceIsAnsweredInTheNextUpdate) {
    for (std::string const request :
         {"net.http.FileLoader:new_local('no host', 80, 'x'):loadAsync('a', callback)",
          "net.http.FileLoader:new_local('no host', 80, 'x'):loadAndSaveAsync('a', callback, 0)",
          "net.proto.Service:new_local('no host', 80, 'x'):rpcFuncCallAsync(nil, 'a', callback)"}) {
        ASSERT_TRUE(lua.run(
            "attempts = 0 "
            "callback = luax.Object(function() "
            "attempts = attempts + 1 if attempts < 9 then " +
            request + " end end) handler:registerListener('onServerReturnedError', callback) " + request));
        for (char const* const attempts : {"1", "2"}) {
            manager->update();
            EXPECT_TRUE(lua.run(std::string("assert(attempts == ") + attempts + ", attempts)")) << request;
        }
        EXPECT_TRUE(lua.run("attempts = 9"));
        manager->update();
    }
}

TEST_F(EventHandler, AnAnswerThatComesDuringACallbackWaitsForTheNextUpdate) {
    cstl::ScopedSingleton<net::http::AsyncSendQueue> const queue(3u);
    support::LinkAcceptor const server(
        net::core::drivers::createPosixTcpServer(true, 8, 0, 0, true, net::core::getDefaultPool()),
        [](net::core::LinkPtr const& link, std::string const&) {
            link->send(cstl::asBytes("HTTP/1.0 200 OK\r\nContent-Length: 1\r\n\r\n1"));
        });
    lua.setGlobal("port", server.port());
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

TEST_F(EventHandler, AnAnswerNeedsNoRoomAmongTheOpponentsMessages) {
    constexpr int answerCount = 60;
    ASSERT_TRUE(lua.run("listen('onAwake')"));
    for (int count = 0; count < 70; ++count) {
        handler.rpc_sendLuaMessage(std::string(1000, 'x').c_str());
    }
    auto const worker = std::async(std::launch::async, [] {
        for (int count = 0; count < answerCount; ++count) {
            net::postToScripts(&net::LuaEventHandler::rpc_onAwake, 1u);
        }
    });
    EXPECT_EQ(worker.wait_for(std::chrono::seconds(60)), std::future_status::ready);
    manager->update();
    EXPECT_TRUE(lua.run("assert(#heard == 60)"));
}

TEST_F(EventHandler, APosterNeedNotWaitForRoomWhileTheOwnerWaitsForIt) {
    using net::rpc::groups::DeferredDirectCall;
    ASSERT_TRUE(lua.run("listen('onLuaMessage')"));
    auto* const group =
        static_cast<DeferredDirectCall*>(net::rpc::Manager::instance()->findGroup("luaDeferred"));
    auto poster = std::async(std::launch::async, [&] {
        for (int count = 0; count < 100; ++count) {
            handler.rpc_sendLuaMessage(std::string(10'000, 'x').c_str());
        }
    });
    {
        DeferredDirectCall::NoWaitScope const noWait(*group);
        EXPECT_EQ(poster.wait_for(std::chrono::seconds(60)), std::future_status::ready);
    }
    manager->update();
    EXPECT_TRUE(lua.run("assert(#heard == 100)"));
}

TEST_F(EventHandler, KillsAnEventsHandleEvenWhileThePosterHoldsTheObject) {
    ASSERT_TRUE(lua.run("listen('onProductCallback') listen('inputText')"));
    auto const products = cstl::makeRef<monetizationHelper::RpcProductMessage>();
    auto const text = cstl::makeRef<input::TextMessage>(cstl::StringDC<unsigned short>());

    handler.rpc_productCallback(products);
    manager->update();
    EXPECT_TRUE(lua.run("assert(isVoidPtrNull(kept))"));
    handler.rpc_inputText(text);
    manager->update();
    EXPECT_TRUE(lua.run("assert(isVoidPtrNull(kept) and not getmetatable(kept))"));
    EXPECT_TRUE(hasHeard("onProductCallback handle; inputText handle"));
    EXPECT_EQ(products->getRefCount() + text->getRefCount(), 2u);
}

TEST_F(EventHandler, ItsManagerKeepsTheBackgroundGraceTime) {
    EXPECT_EQ(manager->getBackgroundGraceTime(), 8);
    EXPECT_TRUE(lua.run("net.Manager.instance():setBackgroundGraceTime(20.9)"));
    EXPECT_EQ(manager->getBackgroundGraceTime(), 20);
}

TEST_F(EventHandler, TheNewestChatServiceHasTheGroupsName) {
    using net::chat::Service;
    auto const namedGroup = [] { return net::rpc::Manager::instance()->findGroup("luaChatDeferred"); };
    auto older = std::make_unique<Service>(nullptr);
    auto newer = std::make_unique<Service>(nullptr);
    older.reset();
    EXPECT_EQ(namedGroup(), newer->getLuaEventHandler()->group());
    newer.reset();
    EXPECT_EQ(namedGroup(), nullptr);
}

TEST_F(EventHandler, KeepsOneListenerForEachName) {
    support::LogCapture log;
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
    handler.onAwake(2);
    EXPECT_TRUE(hasHeard("new false a b; once"));
    EXPECT_EQ(
        log.texts(ovs::MSG_WARNING),
        std::vector<std::string>({"registerListener('onLoginCallback'): listener is already registered!",
                                  "unregisterListener('<NULL>'): listener is not registered!",
                                  "Wrong value type: function(required) != number(current)"}));
}
