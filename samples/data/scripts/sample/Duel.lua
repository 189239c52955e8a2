-- One duel, from the first orb to its outcome. It joins the orbs, the bolts, the rival and the display.

Duel = class(Ticker)

-- `onOver(outcome, isBestScore)` is called once, with "victory", "defeat" or "abandoned".
function Duel:construct(stage, onOver)
    self.stage = stage
    self.onOver = onOver
    self.tally = Tally()
    self.hud = Hud(self.tally)
    stage:useCamera("duel")
    stage:animate("idle")

    local options = RemoteRival.readOptions()
    self.rival = options and RemoteRival(self, options) or PracticeRival(self)
    self.rival:start()
    self:start()
end

-- The rival calls this when he is ready.
function Duel:begin()
    print("The duel begins.")
    self.orbs = Orbs(self)
    self.bolts = Bolts(self)
    self.hud:showHint("hint_orbs")
end

function Duel:isRunning()
    return self.orbs ~= nil
end

function Duel:OnTimer(elapsed)
    if self:isRunning() then
        self.orbs:update(elapsed)
        self.rival:update(math.min(elapsed, Rules.longestStep))
        self.stage.target:detectHit(nil)
    end
    local outcome = self.rival:judge()
    if outcome then
        self:finish(outcome)
    end
end

function Duel:onOrbThrown(weight)
    playSound("throw")
    if not self.hasThrown then
        self.hasThrown = true
        self.hud:showHint("hint_bolts")
    end
    self.rival:onOrbThrown(weight)
end

function Duel:onOrbLanded(weight)
    playSound("hit")
    self.stage:showHit(weight)
    self.tally:add("score", Rules.orbs[weight].score)
    self.rival:onOrbLanded(weight)
end

function Duel:hurtRival(damage)
    self.tally:add("rival_health", -damage)
end

function Duel:castBolt(damage)
    playSound("cast")
    self.stage:animate("cast")
    self.bolts:cast(damage)
end

function Duel:onParried()
    playSound("parry")
    self.hud:showHint("")
    self.tally:add("score", Rules.parryScore)
end

function Duel:onWounded(damage)
    playSound("wound")
    self.hud:showWound()
    self.stage:shake(0.15)
    self.tally:add("player_health", -damage)
    self.rival:onPlayerWounded(damage)
end

function Duel:outcomeByHealth()
    return self.tally:get("rival_health") == 0 and "victory" or self.tally:get("player_health") == 0 and "defeat" or nil
end

function Duel:finish(outcome)
    self:halt()
    self.hud:showHint("")
    self.stage:animate(outcome == "victory" and "fall" or "idle")
    playSound(outcome == "victory" and "victory" or "defeat")
    print(string.format("The duel is over: %s, score %d, health %d to %d.", outcome, self.tally:get("score"),
        self.tally:get("player_health"), self.tally:get("rival_health")))
    self.onOver(outcome, self.tally:saveIfBest())
end

function Duel:halt()
    self:stop()
    if self:isRunning() then
        self.orbs:close()
        self.bolts:close()
        self.orbs, self.bolts = nil, nil
    end
end

function Duel:close()
    self:halt()
    self.rival:close()
    self.tally:close()
    self.hud:close()
end
