loadAndImport("recorder.lua")

local NAMES = "onConnected onFailedConnect onDisconnect"
local ADDRESS = HOST .. ":" .. test.parameters.port
local request = chat.Error:new_local()

local function open(address)
    local service = net.chat.Service:new(address)
    local events = Recorder():listen(service:getLuaEventHandler(), NAMES)
    local function expect(lines, what)
        events:expect(lines, what, function() service:processReceivedMessages() end)
    end
    service:connect()
    return service, expect, events
end

test.case("a connect that can't succeed fails once", function()
    for _, address in ipairs({ HOST .. ":" .. test.parameters.closedPort, HOST, false }) do
        local service, expect = open(address or nil)
        expect({ "onFailedConnect" }, address)
        test.equal({ service:isConnected(), service:sendMessage(request, "id") }, { false, false })
        service:delete()
    end
end)

test.case("two services keep their events apart, until they are asked for", function()
    local first, expectOfFirst, events = open(ADDRESS)
    local second, expectOfSecond = open(ADDRESS)
    expectOfSecond({ "onConnected" })
    test.waitUntil(function() return first:isConnected() end)
    test.equal(events.lines, {})

    first:connect()
    expectOfFirst({ "onConnected", "onFailedConnect" }, "connecting twice")
    local long = chat.SendText:new_local()
    long:set_text(string.rep("x", 65536))
    test.equal({ first:sendMessage(long, "id"), first:sendMessage(nil, "id") }, { false, false })
    test.isTrue(first:sendMessage(request, nil))

    first:disconnect()
    first:disconnect()
    first:connect()
    expectOfFirst({ "onDisconnect", "onConnected" })
    expectOfSecond({})
    first:delete()
    second:delete()
end)

test.case("an attempt can be called off, and made again", function()
    local service, _, events = open(ADDRESS)
    service:disconnect()
    test.waitFrames(3)
    test.equal(service:isConnected(), false)
    service:connect()
    test.waitUntil(function() return service:isConnected() end)
    service:processReceivedMessages()
    -- The first may have been faster than the call that ended it.
    local outcome = table.concat(events.lines, " ")
    test.isTrue(outcome == "onFailedConnect onConnected" or outcome == "onConnected onDisconnect onConnected", outcome)
    service:delete()
end)

test.case("leaving drops what an earlier connection has left, too", function()
    local service, expect, events = open(ADDRESS)
    events:listen(service:getLuaEventHandler(), "onServerMsg")
    expect({ "onConnected" })
    service:sendMessage(request, "chatFarewell")
    test.waitUntil(function() return not service:isConnected() end)
    service:connect()
    test.waitUntil(function() return service:isConnected() end)
    service:disconnect()
    expect({ "onDisconnect", "onConnected", "onDisconnect" })

    service:getLuaEventHandler():unregisterListener("onConnected")
    service:connect()
    test.waitUntil(function() return service:isConnected() end)
    service:disconnect()
    expect({ "onDisconnect" }, "nobody listens to the rest")
    service:delete()
end)

test.case("a listener may connect again however long it takes", function()
    local service = open(HOST .. ":" .. test.parameters.closedPort)
    local attempts = 0
    service:getLuaEventHandler():registerListener("onFailedConnect", luax.Object(function()
        attempts = attempts + 1
        service:connect()
        local start = timer.getMicroseconds()
        while timer.getMicroseconds() - start < 50000 do
        end
    end))
    test.waitUntil(function()
        local before = attempts
        service:processReceivedMessages()
        test.isTrue(attempts - before <= 1)
        return attempts == 3
    end)
    service:delete()
end)

test.case("noise is dropped, and a message's stream lasts only for its listener", function()
    local service, expect, events = open(ADDRESS)
    local kept
    service:getLuaEventHandler():registerListener("onServerMsg", luax.Object(function(stream, id)
        net.proto.BufferInputZeroStream.deleteFromLua(stream)
        if id == "last" then
            table.insert(events.lines, stream:cstr())
            kept = stream
        end
    end))
    expect({ "onConnected" })
    service:sendMessage(request, "chatNoise")
    expect({ "words", "onDisconnect" })
    test.isNil(kept:cstr())
    test.equal(countInLog("Failed to parse wrapped message"), 100, "noise doesn't fill the log")
    service:delete()
end)

test.case("a listener may leave a flood, or destroy its service", function()
    for _, leave in ipairs({ "disconnect", "delete" }) do
        local service, expect, events = open(ADDRESS)
        local handler = service:getLuaEventHandler()
        local received = 0
        handler:registerListener("onServerMsg", luax.Object(function()
            received = received + 1
            service:processReceivedMessages()
            if received == 500 then
                service[leave](service)
                table.insert(events.lines, "left")
            end
        end))
        expect({ "onConnected" })
        service:sendMessage(request, "chatFlood")
        expect({ "left", leave == "disconnect" and "onDisconnect" or nil }, leave)
        test.equal(isVoidPtrNull(handler), leave == "delete")
        test.isTrue(leave == "disconnect" or received == 500, "a destroyed service drops its events")
    end

    -- The game ends with this one's reader waiting for room.
    local service, expect = open(ADDRESS)
    expect({ "onConnected" })
    service:sendMessage(request, "chatFlood")
    test.waitFrames(20)
end)
