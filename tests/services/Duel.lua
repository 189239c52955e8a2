-- One of two games that meet in a chat room and then duel.
loadAndImport("recorder.lua")

local MESSAGE_COUNT = 10000
local MESSAGES_PER_FRAME = 100
local me, opponent = test.parameters.me, test.parameters.opponent

test.case("the players chat", function()
    local service = net.chat.Service:new_local(HOST .. ":" .. test.parameters.chatPort)
    local handler = service:getLuaEventHandler()
    local heard

    local function greet()
        local line = chat.SendText:new_local()
        line:set_senderid(me)
        line:set_sendername(me)
        line:set_text("hello from " .. me)
        service:sendMessage(line, "SendText")
    end

    handler:registerListener("onConnected", luax.Object(function()
        local login = chat.Login:new_local()
        login:set_version(chat.Login.ver1)
        login:set_id(me)
        login:set_name(me)
        login:set_room("arena")
        service:sendMessage(login, "Login")
    end))
    handler:registerListener("onServerMsg", luax.Object(function(stream, id)
        local line = chat.SendText:new_local()
        if id == "ChangeStatus" then
            greet()
        elseif id == "SendText" and line:ParseFromZeroCopyStream(stream) and line:senderid_cstr() == opponent then
            heard = line:text_cstr()
        end
    end))
    service:connect()
    test.waitUntil(function()
        service:processReceivedMessages()
        return heard
    end, "the opponent's line")
    test.equal(heard, "hello from " .. opponent)
    room = service -- The opponent may still be waiting for our line.
end)

test.case("every message of the duel arrives, in order", function()
    local manager = net.Manager.instance()
    local handler = manager:getLuaEventHandler()
    local events = Recorder():listen(handler, "onConnected onConnectFailed onDisconnectedFromServer onDisconnected")
    local received = {}
    handler:registerListener("onLuaMessage", luax.Object(function(text) table.insert(received, text) end))

    manager:connect(HOST, test.parameters.proxyPort, me, opponent)
    events:expect({ "onConnected" })
    local controller = manager:getRpcGameController()
    for number = 1, MESSAGE_COUNT do
        controller:rpc_sendLuaMessage(me .. number)
        test.waitFrames(number % MESSAGES_PER_FRAME == 0 and 1 or 0)
    end
    test.waitUntil(function() return #received >= MESSAGE_COUNT end, "the opponent's messages")
    for number = 1, MESSAGE_COUNT do
        test.equal(received[number], opponent .. number)
    end

    if me < opponent then
        test.waitUntil(function() return received[MESSAGE_COUNT + 1] == "done" end, "the opponent's last word")
    else
        controller:rpc_sendLuaMessage("done")
        events:expect({ "onDisconnectedFromServer", "onDisconnected" })
    end
end)
