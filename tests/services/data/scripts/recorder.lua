-- Helpers of the network scripts' tests.

HOST = "127.0.0.1"

local function describe(...)
    local words = {}
    for index = 1, select("#", ...) do
        local value = select(index, ...)
        if getmetatable(value) == net.proto.BufferInputZeroStream then
            words[index] = "<" .. value:cstr() .. ">"
            net.proto.BufferInputZeroStream.deleteFromLua(value)
        else
            words[index] = tostring(value)
        end
    end
    return table.concat(words, " ")
end

-- Keeps one line of text for each call of its callbacks and listeners.
Recorder = class()

function Recorder:construct()
    self.lines = {}
end

function Recorder:callback(name)
    return luax.Object(function(...)
        table.insert(self.lines, describe(name, ...))
    end)
end

function Recorder:listen(handler, names)
    for name in names:gmatch("%S+") do
        handler:registerListener(name, self:callback(name))
    end
    return self
end

-- Waits for as many lines, and a little longer for any surplus; `eachFrame` may be left out.
function Recorder:expect(lines, what, eachFrame)
    local framesLeft = 3
    test.waitUntil(function()
        if eachFrame then
            eachFrame()
        end
        framesLeft = framesLeft - (#self.lines >= #lines and 1 or 0)
        return framesLeft == 0
    end, what)
    test.equal(table.concat(self.lines, "; "), table.concat(lines, "; "), what)
    self.lines = {}
end

function server(path)
    return net.proto.Service:new_local(HOST, test.parameters.port, path or "game")
end

-- Occupies the send queue with a call that the server answers once the returned function has been called.
function holdQueue(callback)
    local marker = test.parameters.root .. "/in-flight"
    server(marker):rpcFuncCallAsync(nil, "silent", callback)
    test.waitUntil(function() return test.readFile(marker) end, "the request to arrive")
    return function() os.remove(marker) end
end

function countInLog(text)
    return select(2, test.log():gsub(text:gsub("%p", "%%%0"), ""))
end
