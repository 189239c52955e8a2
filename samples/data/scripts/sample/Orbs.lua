-- The player's action points. An orb hovers in its place until a finger catches it, fuses with others that the finger
-- meets, and flies at the rival when it is let go. The methods named on... are called by the engine.

Orbs = class()

local LIST = 1
local points = ap.Manager.instance()

local function become(point, code)
    points:setActionPointComponent(point, code, nil, nil, nil)
end

local function dress(point, weight)
    points:setPointDrawing(point, ap.PD_FLASH, Rules.orbs[weight].movie, "grow", "-grow", nil, "spin")
end

function Orbs:construct(duel)
    self.duel = duel
    -- By the point's id: its weight, the place that it came from, and the finger that holds it.
    self.orbs = {}
    -- By place: the seconds until an empty one is filled.
    self.returning = {}
    points:registerListener(LIST, luax.Object(self))
    for place in ipairs(Rules.orbPlaces) do
        self:fill(place)
    end
end

function Orbs:fill(place)
    local id = points:addPoint(LIST, nil, vector2(unpack(Rules.orbPlaces[place])), ap.PP_SLIGHTLY_MOVING,
        ap.PTT_SPHERE, ap.PG_INSTANT, ap.PH_DUMMY, "onCaught")
    local point = points:getPoint(LIST, id)
    self.orbs[id] = { weight = 1, places = { place } }
    dress(point, 1)
    point:activate()
end

function Orbs:update(elapsed)
    for place, seconds in pairs(self.returning) do
        self.returning[place] = seconds > elapsed and seconds - elapsed or nil
        if not self.returning[place] then
            self:fill(place)
        end
    end
end

function Orbs:weightHeldBy(finger)
    local weight = 0
    for _, orb in pairs(self.orbs) do
        weight = weight + (orb.finger == finger and orb.weight or 0)
    end
    return weight
end

function Orbs:remove(point)
    self.orbs[point:id()] = nil
    point:forceDelete()
end

function Orbs:onCaught(point, finger)
    if self:weightHeldBy(finger) < #Rules.orbs then
        self.orbs[point:id()].finger = finger
        become(point, ap.PTT_DUMMY) -- keeps the finger, and reports it no more
        become(point, ap.PP_FOLLOW)
        addTrail(point, Rules.orbs[1].color)
        playSound("catch")
    end
end

function Orbs:onFusion(point, other)
    local orb, swallowed = self.orbs[point:id()], self.orbs[other:id()]
    if orb.weight + swallowed.weight > #Rules.orbs then
        return
    end
    orb.weight = orb.weight + swallowed.weight
    for _, place in ipairs(swallowed.places) do
        table.insert(orb.places, place)
    end
    self:remove(other)
    dress(point, orb.weight)
    addTrail(point, Rules.orbs[orb.weight].color)
    playSound("chime")
end

function Orbs:onTouchUp(point)
    local orb = self.orbs[point:id()]
    orb.finger = nil
    for _, place in ipairs(orb.places) do
        self.returning[place] = Rules.orbReturnTime
    end
    launch(point, {
        movie = Rules.orbs[orb.weight].movie, seconds = Rules.orbFlightTime,
        from = ap.UCSToScreen(point:getPos()), fromDepth = Rules.nearDepth,
        to = self.duel.stage:chestPosition(), toDepth = Rules.farDepth,
    })
    become(point, ap.PH_SHOOT_HIT)
    self.duel:onOrbThrown(orb.weight)
end

function Orbs:onRivalHit(point)
    local weight = self.orbs[point:id()].weight
    self:remove(point)
    self.duel:onOrbLanded(weight)
end

function Orbs:close()
    points:unregisterListener(LIST)
    for id in pairs(self.orbs) do
        self:remove(points:getPoint(LIST, id))
    end
end
