loadAndImport("recorder.lua")

local handler = net.Manager.instance():getLuaEventHandler()

local function beforeTheRestart()
    io.open("restarted", "w"):close()
    local stale = luax.Object(function() print("STALE FUNCTION") end)
    handler:registerListener("onLoginCallback", stale)
    keptChat = net.chat.Service:new(HOST .. ":" .. test.parameters.port)
    keptChat:getLuaEventHandler():registerListener("onConnected", stale)
    keptChat:connect()

    server("restart"):rpcFuncCallAsync(nil, "failTwice", nil)
    local loader = net.http.FileLoader:new_local(HOST, test.parameters.port, "files")
    loader:loadAndSaveAsync("early", nil, 0)
    terminate.restartScripts()
    print(test.readFile("data/cache/0-19/early") and countInLog("non-ok result") == 2 and "THE QUEUE WAS EMPTY")

    -- This one is still in flight when the new state starts.
    server(test.parameters.root .. "/in-flight"):rpcFuncCallAsync(nil, "silent", stale)
    test.waitUntil(function() end, "the restart")
end

test.case("a restart waits for the queue, and forgets listeners and callbacks", function()
    if not test.readFile("restarted") then
        beforeTheRestart()
    end
    test.contains(test.log(), "THE QUEUE WAS EMPTY")

    -- These take the registry slots that the old functions had.
    local events = Recorder()
    local decoys = {}
    for index = 1, 200 do
        decoys[index] = events:callback("decoy")
    end
    handler:loginCallback(true, "id", "name")
    events:listen(handler, "onLoginCallback onServerReturnedError")
    test.waitUntil(function() return os.remove("in-flight") end, "the old request")
    server():rpcFuncCallAsync(nil, "echo", events:callback("new"))
    events:expect({ "new <> false" })
    test.equal(countInLog("STALE FUNCTION") + countInLog("already registered") + countInLog("not a function"), 0)
end)
