-- One end of the duel benchmark: "ping" sends a message whenever the last has come back, and "pong" returns it.
local ROUND_TRIPS = 2000
local me = test.parameters.me

test.case("round trips", function()
    local manager = net.Manager.instance()
    local handler = manager:getLuaEventHandler()
    local received, frames = 0, 0

    local function send()
        manager:getRpcGameController():rpc_sendLuaMessage("a move of the duel")
    end

    handler:registerListener("onLuaMessage", luax.Object(function()
        received = received + 1
        if me == "pong" or received < ROUND_TRIPS then
            send()
        end
    end))
    manager:connect("127.0.0.1", test.parameters.port, me, me == "ping" and "pong" or "ping")
    test.waitUntil(function() return manager:isConnected() end)

    local start = timer.getMicroseconds()
    if me == "ping" then
        send()
    end
    test.waitUntil(function()
        frames = frames + 1
        return received == ROUND_TRIPS
    end)
    local elapsed = timer.getMicroseconds() - start
    io.stderr:write("MICROSECONDS ", elapsed / ROUND_TRIPS, " ", elapsed / frames, "\n")
    test.waitUntil(function() return me == "ping" or not manager:isConnected() end)
end)
