-- Another player, met through the traffic proxy after a login. An orb that one side throws is a bolt on the other, which
-- reports the wound unless it parries. Both could fall at the same moment, so only one of the two judges the outcome.
--
-- The messages are "throw <weight>", "wound <damage>", and the judge's "victory" or "defeat" for the other side.

RemoteRival = class()

local OPPOSITE = { victory = "defeat", defeat = "victory" }
local network = net.Manager.instance()

-- What the command line says about a duel of two players, or nil.
function RemoteRival.readOptions()
    local host, port = splitAddress(getOption("duel.server"))
    local me, rival = getOption("duel.me"), getOption("duel.rival")
    return host and me and rival and { host = host, port = port, me = me, rival = rival }
end

function RemoteRival:construct(duel, options)
    self.duel = duel
    self.options = options
    self.isJudge = options.me < options.rival
end

function RemoteRival:start()
    local function abandon()
        self.outcome = self.outcome or "abandoned"
    end
    self.listeners = {
        onConnected = function() self.duel:begin() end,
        onLuaMessage = function(text) self:receive(text) end,
        onServerReturnedError = abandon,
        onConnectFailed = abandon,
        onDisconnected = abandon,
        onDisconnectedFromServer = abandon,
    }
    for event, listener in pairs(self.listeners) do
        network:getLuaEventHandler():registerListener(event, luax.Object(listener))
    end
    self.duel.hud:showHint("waiting")
    self.login = Login(self.options, function(session)
        if session then
            network:connect(session.proxyHost, session.proxyPort, session.playerId, self.options.rival)
        else
            abandon()
        end
    end)
end

function RemoteRival:send(text)
    local controller = network:getRpcGameController()
    if controller then
        controller:rpc_sendLuaMessage(text)
    end
end

-- The text comes from outside, and may even be nil, so whatever doesn't fit is ignored.
function RemoteRival:receive(text)
    if not text or not self.duel:isRunning() then
        return
    end
    local orb = Rules.orbs[tonumber(text:match("^throw (%d)$") or 0)]
    local damage = tonumber(text:match("^wound (%d%d?)$") or "")
    if orb then
        self.duel:castBolt(orb.damage)
    elseif damage then
        self.duel:hurtRival(damage)
    elseif OPPOSITE[text] and not self.isJudge then
        self.outcome = text
    end
end

function RemoteRival:update()
end

function RemoteRival:onOrbThrown(weight)
    self:send("throw " .. weight)
end

function RemoteRival:onOrbLanded()
end

function RemoteRival:onPlayerWounded(damage)
    self:send("wound " .. damage)
end

function RemoteRival:judge()
    local outcome = self.isJudge and self.duel:outcomeByHealth()
    if outcome then
        self:send(OPPOSITE[outcome])
    end
    return outcome or self.outcome
end

function RemoteRival:close()
    self.login:close()
    for event in pairs(self.listeners) do
        network:getLuaEventHandler():unregisterListener(event)
    end
    network:disconnect()
end
