-- Two points that GameTest.cpp's emitter draws, at depths 10 and 20.
local points = ap.Manager.instance()
points:setPhysicsParams(luax.Table({ fixedLifeTime = 10000, pointHitAreaScale = 1 }))

local function flame(x, y, depth)
    local place = math.Vector2.new_local()
    place.x, place.y = x, y
    local id = points:addPoint(1, nil, ap.screenToUCS(place), ap.PP_FIXED, ap.PTT_DUMMY, ap.PG_INSTANT, ap.PH_SHOOT_HIT, nil)
    local point = points:getPoint(1, id)
    points:setComponentToActionPoint(point, ap.drawing.ParticleDrawing.create("fla", depth, depth + 1, 1, 1))
    point:activate()
    return point
end

local near, far = flame(200, 90, 10), flame(500, 270, 20)

test.case("an unknown emitter makes no drawing", function()
    test.isNil(ap.drawing.ParticleDrawing.create("smoke", 1, 1, 1, 1))
end)

test.case("the drawing's size gives the hit radius", function()
    -- The camera's point (1, 1, 10) shows at (276.5, 223.5), 355.7 from the origin with its depth: so the radius is 251.5.
    local struck = {}
    points:registerListener(1, luax.Object({ onHit = function(_, point) struck[#struck + 1] = point:id() end }))
    local effect = vfx.Particle.create("flame")
    local goal = target.Target.new_local()
    for _, distance in ipairs({ 254, 249 }) do
        local centre = math.Vector2.new_local()
        centre.x, centre.y = (320 - 200 - distance) / 43.456, 90 / 43.456
        goal:clearAll()
        goal:addArea(effect:getRoot(), centre, 0, 0, "onHit")
        goal:detectHit()
        test.equal(struck, distance == 254 and { far:id() } or { far:id(), near:id() })
    end
    effect:destroy()
end)

test.case("they go out with their points, however those end", function()
    test.waitForShot("burning.png")
    near:deactivate()
    near:deactivate()
    far:forceDelete()
    test.waitFrames(1)
    test.equal({ near:id(), far:id() }, {})

    -- This one is left for the game's end to free.
    test.waitForShot("out.png")
    flame(0, 0, 10)
end)
