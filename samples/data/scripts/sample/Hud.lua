-- The display over the duel. It follows the data model, so nobody has to tell it about score or health.

Hud = class()

local LEVEL = 50
local CURRENT_FRAME, LAST_FRAME = -2, -1

function Hud:construct(tally)
    self.reference, self.movie = showMovie("duel_hud", LEVEL)
    self:showHint("")
    tally:watch("score", function(score) self.movie:setTextByLabel("score_value", score) end)
    for _, name in ipairs({ "player_health", "rival_health" }) do
        -- A bar has a frame for each point of health.
        tally:watch(name, function(health) self.movie:subMoviePlay(name, CURRENT_FRAME, health, false, nil) end)
    end
end

-- The hint about orbs comes with a hand that shows how it is done.
function Hud:showHint(key)
    local hasTutor = key == "hint_orbs"
    self.movie:setTextByLabel("hint", key)
    self.movie:subMoviePlay("tutor", 0, hasTutor and LAST_FRAME or 0, hasTutor, nil)
end

function Hud:showWound()
    self.movie:subMoviePlay("wound", 1, LAST_FRAME, false, nil)
end

function Hud:close()
    self.reference:delete()
end
