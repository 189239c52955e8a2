-- The rival of a practice duel: he waits for the player's first throw, then casts at a steady pace, and never parries.
-- RemoteRival has the same methods.

PracticeRival = class()

function PracticeRival:construct(duel)
    self.duel = duel
end

function PracticeRival:start()
    self.duel:begin()
end

function PracticeRival:update(elapsed)
    if self.untilCast then
        self.untilCast = self.untilCast - elapsed
        if self.untilCast <= 0 then
            self.untilCast = Rules.practiceCastPause
            self.duel:castBolt(Rules.practiceDamage)
        end
    end
end

function PracticeRival:onOrbThrown()
    self.untilCast = self.untilCast or Rules.practiceCastPause / 2
end

function PracticeRival:onOrbLanded(weight)
    self.duel:hurtRival(Rules.orbs[weight].damage)
end

function PracticeRival:onPlayerWounded()
end

-- The outcome, once there is one.
function PracticeRival:judge()
    return self.duel:outcomeByHealth()
end

function PracticeRival:close()
end
