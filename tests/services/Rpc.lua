loadAndImport("recorder.lua")

local events = Recorder():listen(net.Manager.instance():getLuaEventHandler(), "onServerReturnedError")

local function textOf(stream)
    return stream and stream:cstr()
end

test.case("a message goes to the server and comes back", function()
    local sent = chat.SendText:new_local()
    sent:set_senderid("me")
    sent:set_sendername("Me")
    sent:set_text(string.rep("0123456789", 3000))
    local received = chat.SendText:new_local()
    local stream = server():rpcFuncCall(sent, "echo")
    test.isTrue(received:ParseFromZeroCopyStream(stream))
    test.equal(received:text_cstr(), sent:text_cstr())
    net.proto.BufferInputZeroStream.deleteFromLua(stream)
    test.isTrue(isVoidPtrNull(stream), "the stream is the script's to delete")

    test.isTrue(server():checkOnline())
    test.equal(textOf(server("a/b"):rpcFuncCall(nil, "describe")), "/a/b None", "no argument")
    test.equal(textOf(server():rpcFuncCall(chat.Login:new_local(), "describe")), "/game ", "an empty argument")
end)

test.case("all four kinds of call treat each answer alike", function()
    local ERROR = "onServerReturnedError"
    -- The method, a function's result, and whether a procedure succeeds.
    local answers = {
        { "trickle", "drop by drop", true },
        { "unscrambled", "in the clear", true },
        { "otherMark", "seven", true },
        { "almostException", "ServerException!", true },
        { "unknownMethod", nil, false },
        { "noData", nil, true },
        { "garbage", nil, true },
        { "empty", nil, true },
    }
    for _, answer in ipairs(answers) do
        local method, result, succeeds = answer[1], answer[2], answer[3]
        test.equal(textOf(server():rpcFuncCall(nil, method)), result, method)
        test.equal(events.lines, {}, "the event waits for the frame")
        events:expect({ not result and ERROR or nil }, method)

        server():rpcFuncCallAsync(nil, method, events:callback("done"))
        events:expect({ result and "done <" .. result .. "> false" or ERROR }, method)

        -- The blocking call waits for the other one.
        server():rpcProcCallAsync(nil, method)
        test.equal(server():rpcProcCall(nil, method), succeeds, method)
        events:expect(succeeds and {} or { ERROR, ERROR }, method)
    end
end)

test.case("two failures are retried without the dialog, before the later requests", function()
    test.equal(textOf(server("sync"):rpcFuncCall(nil, "failTwice")), "attempt 3")

    local release = holdQueue(events:callback("held"))
    local doomed = net.proto.Service:new(HOST, test.parameters.port, "async")
    doomed:rpcFuncCallAsync(nil, "failTwice", events:callback("retried"))
    doomed:rpcFuncCallAsync(nil, "echo", events:callback("next"))
    doomed:delete()
    release()
    events:expect({ "held <at last> false", "retried <attempt 3> false", "next <> false" })

    test.equal(net.proto.Service:new_local(HOST, test.parameters.closedPort, "x"):checkOnline(), false)
    test.equal(countInLog("Failed to create link"), 1, "the probe makes one attempt")
    test.equal(countInLog("Connection lost"), 0)
end)

test.case("missing and malformed texts fail without a request", function()
    local services = {
        net.proto.Service:new_local(nil, test.parameters.port, "unsent"),
        net.proto.Service:new_local(HOST, test.parameters.port, nil),
        server("unsent HTTP/1.0\r\nInjected: yes\r\nRest:"),
    }
    for _, service in ipairs(services) do
        test.equal({ service:checkOnline(), service:rpcProcCall(nil, "count") }, { false, false })
        test.isNil(service:rpcFuncCall(nil, "count"))
        service:rpcProcCallAsync(nil, "count")
        service:rpcFuncCallAsync(nil, "count", events:callback("done"))
        events:expect({ "done nil true" })
    end
    test.equal(server("unsent"):rpcProcCall(nil, nil), false)
    server("unsent"):rpcFuncCallAsync(nil, nil, events:callback("at once"))
    test.equal(events.lines, { "at once false true" })
    test.contains(test.log(), "Wrong value type: userdata(required) != no value(current)")
    events.lines = {}
    test.equal(textOf(server("unsent"):rpcFuncCall(nil, "count")), "attempt 1")
end)

local loader = net.http.FileLoader:new_local(HOST, test.parameters.port, "files")

local function cached(name)
    return test.readFile("data/cache/0-19/" .. name)
end

test.case("downloads reach the script or the cache", function()
    local contents = "downloaded = [[/files/scripts/new.lua]]"
    loader:loadAsync("scripts/new.lua", events:callback("loaded"))
    loader:loadAndSaveAsync("scripts/new.lua", events:callback("saved"), #contents)
    loader:loadAndSaveAsync("any\\size", events:callback("saved"), 0)
    events:expect({ "loaded <" .. contents .. "> false", "saved false", "saved false" })
    test.isTrue(cached("any/size"))
    test.contains(utils.getFileContent("/any/size"):asString(), "size", "the game sees the cached file")
    test.isNil(lua.loadModule("new.lua"), "but never runs one")
end)

test.case("a failed download leaves the cache alone", function()
    local before = cached("scripts/new.lua")
    local other = net.http.FileLoader:new_local(HOST, test.parameters.port, "elsewhere")
    other:loadAndSaveAsync("scripts/new.lua", events:callback("wrong size"), #before)
    events:expect({ "wrong size true" })
    test.equal(cached("scripts/new.lua"), before)
    test.contains(test.log(), "Loaded size for file scripts/new.lua 43 != expectedSize 39")

    local names = { "missing", "../escape", "a\\..\\..\\escape", "", "line\nbreak", "scripts", string.rep("n/", 130) }
    for index = 1, #names + 1 do
        loader:loadAndSaveAsync(names[index], events:callback("save"), 0)
        events:expect({ "save true" }, names[index])
    end
    test.isNil(cached("missing") or cached("../escape") or cached("../0-19.part"))

    for _, name in ipairs({ "missing", "endless", false }) do
        loader:loadAsync(name or nil, events:callback("load"))
        events:expect({ "load nil true" }, name)
    end
end)

test.case("a full queue refuses, and reports it", function()
    local release = holdQueue()
    for _ = 1, 20 do
        server("queued"):rpcProcCallAsync(nil, "count")
    end
    server("queued"):rpcProcCallAsync(nil, "count")
    server("queued"):rpcFuncCallAsync(nil, "count", events:callback("done"))
    loader:loadAsync("file", events:callback("load"))
    loader:loadAndSaveAsync("scripts/new.lua", events:callback("save"), 0)
    events:expect({ "onServerReturnedError", "onServerReturnedError", "load nil true", "save true" })
    test.isTrue(#cached("scripts/new.lua") > 0)
    release()
    test.equal(textOf(server("queued"):rpcFuncCall(nil, "count")), "attempt 21")
end)
