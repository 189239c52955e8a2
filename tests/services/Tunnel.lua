loadAndImport("recorder.lua")

local manager = net.Manager.instance()
local handler = manager:getLuaEventHandler()
local events = Recorder():listen(handler, [[onConnected onConnectFailed onDisconnected onDisconnectedFromServer
    onLuaMessage onLoginCallback onProductCallback onProductFailedCallback onPurchaseCallback]])

local function connect(scenario)
    test.isTrue(manager:connect(HOST, test.parameters.port, scenario, "foe"))
end

test.case("without a tunnel", function()
    manager:sendPing()
    manager:disconnect()
    test.equal({ manager:isConnected(), manager:getRpcGameController(), manager:getIP() }, { false })
    test.equal(manager:getPCName(), "Linux desktop")

    local port = test.parameters.port
    local function expectFailure(...)
        test.isTrue(manager:connect(...))
        events:expect({ "onConnectFailed" })
    end
    expectFailure(HOST, test.parameters.closedPort, "a", "b")
    expectFailure(nil, port, "a", "b")
    expectFailure(HOST, port, nil, "b")
    expectFailure(HOST, port, "a", nil)
    expectFailure(HOST, port, string.rep("a", 70000), "b")

    connect("neverAnswered")
    manager:disconnect()
    events:expect({}, "leaving a tunnel that still waits")
end)

test.case("calls and pings have the form that the other side expects", function()
    connect("polite")
    events:expect({ "onConnected", "onLuaMessage first" })
    local controller = manager:getRpcGameController()
    controller:rpc_sendLuaMessage("x")
    controller:rpc_sendLuaMessage(nil)
    manager:sendPing()
    events:expect({ "onLuaMessage x", "onLuaMessage nil", "onLuaMessage ping 0800" })

    connect("repeat")
    test.isTrue(isVoidPtrNull(controller), "a new connect ends the old duel")
    controller:rpc_sendLuaMessage("x")
    events:expect({ "onConnected", "onLuaMessage first", "onConnected", "onLuaMessage second" })
    test.equal(countInLog("rpc group netOutbound is created"), 2)

    manager:disconnect()
    test.equal(manager:isConnected(), false)
    events:expect({}, "disconnecting")
end)

test.case("a new duel hears nothing of the last one", function()
    local ends = countInLog("Disconnected")
    connect("early")
    -- No frame, so the last duel's events are still waiting.
    while countInLog("Disconnected") == ends do
    end
    connect("polite")
    events:expect({ "onConnected", "onLuaMessage first" })
end)

test.case("a proxy that repeats itself fills neither the log nor the queue", function()
    connect("stutter")
    test.waitUntil(function() return events.lines[#events.lines] == "onDisconnected" end)
    test.isTrue(#events.lines < 110)
    test.isTrue(countInLog("Got connected message") < 110)
    events.lines = {}
end)

test.case("a hostile server or opponent ends in the right events", function()
    local scenarios = {
        hangUp = { "onConnectFailed" },
        refuse = { "onConnectFailed" },
        stranger = { "onConnectFailed" },
        damaged = { "onConnectFailed" },
        laterError = { "onConnected", "onDisconnected" },
        dismiss = { "onConnected", "onDisconnectedFromServer", "onDisconnected" },
        early = { "onConnected", "onLuaMessage in time", "onDisconnected" },
        truncated = { "onConnected", "onLuaMessage whole", "onDisconnected" },
        forger = { "onConnected", "onLuaMessage still here", "onDisconnected" },
        garble = { "onConnected", "onLuaMessage still here", "onDisconnected" },
    }
    for name, expected in pairs(scenarios) do
        connect(name)
        events:expect(expected, name)
        test.equal({ manager:isConnected(), manager:getRpcGameController() }, { false }, name)
    end
    test.contains(test.log(), "Received error from server NotLoggedIn")
    for _, fault in ipairs({ "Failed to parse wrapped message", "Unsupported message type", "message overflow" }) do
        local count = countInLog(fault)
        test.isTrue(count > 0 and count < 300, fault .. " fills the log")
    end
end)

test.case("a server that stops reading loses the tunnel", function()
    connect("deaf")
    events:expect({ "onConnected" })
    local controller = manager:getRpcGameController()
    local message = string.rep("x", 15000)
    while manager:isConnected() do
        controller:rpc_sendLuaMessage(message)
    end
    events:expect({ "onDisconnected" })
end)

test.case("frames go on while a listener tries again and again", function()
    local attempts = 0
    handler:registerListener("onConnectFailed", luax.Object(function()
        attempts = attempts + 1
        manager:connect(HOST, test.parameters.closedPort, "a", "b")
    end))
    manager:connect(HOST, test.parameters.closedPort, "a", "b")
    test.waitFrames(10)
    test.isTrue(attempts > 1 and attempts <= 11, attempts)
    manager:disconnect()
end)

test.case("frames go on during a flood, and a listener or the game's end can leave it", function()
    local received = 0
    handler:registerListener("onLuaMessage", luax.Object(function()
        received = received + 1
        if received == 1000 then
            manager:disconnect()
        end
    end))
    connect("flood")
    test.waitUntil(function() return received >= 1000 end)
    test.waitFrames(2)
    local total = received
    test.waitFrames(5)
    test.equal(received, total)

    connect("flood")
    test.waitUntil(function() return received >= total + 1000 end)
end)
