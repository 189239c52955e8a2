-- Logs the player in to the game server, and asks it where the traffic proxy is. Neither call holds up a frame.

Login = class()

-- `onDone(session)` is called once, with { playerId, proxyHost, proxyPort }, or with nil after a failure.
function Login:construct(options, onDone)
    self.server = net.proto.Service:new_local(options.host, options.port, "game")
    self.onDone = onDone

    local arguments = playerstorage.loginArgs:new_local()
    arguments:set_createifempty(true)
    arguments:set_playerid(options.me)
    self:call("login", arguments, playerstorage.loginData, function(answer)
        local playerId = answer:playersocial():playerid_cstr()
        print("Logged in as " .. playerId .. ".")
        self:findProxy(playerId)
    end)
end

function Login:findProxy(playerId)
    self:call("getServers", nil, matchmaking.ServerList, function(list)
        local host, port = splitAddress(list:servers_size() > 0 and list:servers(0):ip_cstr())
        self:finish(host and { playerId = playerId, proxyHost = host, proxyPort = port })
    end)
end

-- Hands `onAnswer` the server's answer as a message of the class `Answer`. A server's own error comes as the network's
-- event "onServerReturnedError" instead.
function Login:call(method, arguments, Answer, onAnswer)
    self.server:rpcFuncCallAsync(arguments, method, luax.Object(function(stream, hasFailed)
        local answer = Answer:new_local()
        local isRead = not hasFailed and answer:ParseFromZeroCopyStream(stream)
        net.proto.BufferInputZeroStream.deleteFromLua(stream)
        if not isRead then
            self:finish(nil)
        elseif self.onDone then
            onAnswer(answer)
        end
    end))
end

function Login:finish(session)
    local onDone = self.onDone
    self:close()
    if onDone then
        onDone(session)
    end
end

-- A call can't be taken back, so an answer that is still on its way will be ignored.
function Login:close()
    self.onDone = nil
end
