-- The rival's action points. A bolt flies out of the screen at the player, unless a free finger breaks it.

Bolts = class()

local LIST = 2
local COLOR = { 1, 0.15, 0.25 }
local TOUCH_RADIUS = 130
local points = ap.Manager.instance()

function Bolts:construct(duel)
    self.duel = duel
    -- By the point's id.
    self.damages = {}
    self.castCount = 0
    points:registerListener(LIST, luax.Object(self))
end

function Bolts:cast(damage)
    local id = points:addPoint(LIST, nil, nil, ap.PP_DUMMY, ap.PTT_DUMMY, ap.PG_INSTANT, ap.PH_DUMMY, nil)
    local point = points:getPoint(LIST, id)
    if not point then
        return -- The list is full.
    end
    local place = Rules.boltPlaces[self.castCount % #Rules.boltPlaces + 1]
    self.castCount = self.castCount + 1
    self.damages[id] = damage
    launch(point, {
        movie = "bolt", seconds = Rules.boltFlightTime,
        from = self.duel.stage:gemPosition(), fromDepth = Rules.farDepth,
        to = ap.UCSToScreen(vector2(unpack(place))), toDepth = Rules.nearDepth,
        onArrival = function(bolt) self.duel:onWounded(self:remove(bolt)) end,
    })
    points:setComponentToActionPoint(point, ap.touch.SphereTouch.create(ap.PTT_SPHERE, TOUCH_RADIUS, "onTouched"))
    addTrail(point, COLOR)
    point:activate()
end

-- Lets the bolt shrink away, and gives the damage that it carried.
function Bolts:remove(point)
    local damage = self.damages[point:id()]
    self.damages[point:id()] = nil
    point:deactivate()
    return damage
end

function Bolts:onTouched(point, finger)
    if self.damages[point:id()] and self.duel.orbs:weightHeldBy(finger) == 0 then
        self:remove(point)
        self.duel:onParried()
    end
end

function Bolts:close()
    points:unregisterListener(LIST)
    for id in pairs(self.damages) do
        points:getPoint(LIST, id):forceDelete()
    end
    self.damages = {}
end
