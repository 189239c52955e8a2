-- What scripts see of the action points, in the running game. The components' behaviour has native tests.
local points = ap.Manager.instance()

local function vec(x, y)
    local vector = math.Vector2.new_local()
    vector.x, vector.y = x, y
    return vector
end

local function add(list)
    local id = points:addPoint(list, nil, vec(0.25, 0.5), ap.PP_FIXED, ap.PTT_SPHERE, ap.PG_INSTANT, ap.PH_DUMMY, nil)
    return points:getPoint(list, id)
end

test.case("the constants have their numbers", function()
    local runs = {
        [1] = "PP_PHYSICS_START PTT_TOUCH_START PD_DRAWING_START PG_GENERATOR_START",
        [0x10001] = "PP_DUMMY PP_RADIAL PP_TRAIL PP_FOLLOW PP_SHOOT PP_LOOSE PP_SHURIKEN_ATTACK PP_FIXED "
            .. "PP_SLIGHTLY_MOVING PP_SHURIKEN_SHOOT PP_GATHER PP_SHOOT_Z PP_LAST",
        [0x20001] = "PTT_DUMMY PTT_SPHERE PTT_SPHERE_ERROR PTT_CUTTING PTT_CUTTING_ERROR PTT_LAST",
        [0x30001] = "PD_FLASH PD_SCALE_FLASH",
        [0x30006] = "PD_LAST",
        [0x40001] = "PG_WAIT PG_INSTANT PG_LAST",
        [0x50001] = "PH_DUMMY PH_SHOOT_HIT PH_LAST",
        [0x60001] = "APT_DUMMY APT_RECT APT_ZTRAIL APT_LAST",
        [0] = "GM_EMPTY GM_NORMAL GM_SHURIKEN GM_LAST",
        [-1] = "INVALID_AP_ID PS_ACTIVE PS_DEAD PS_INACTIVE PS_WAIT PS_LAST",
    }
    for value, names in pairs(runs) do
        for name in names:gmatch("%S+") do
            test.equal(ap[name], value, name)
            value = value + 1
        end
    end
end)

test.case("points are numbered across both lists, and the frame destroys dead ones", function()
    test.isNil(add(1), "without parameters")
    points:setPhysicsParams(luax.Table({}))
    local first, second = add(1), add(2)
    test.equal({ first:id(), second:id(), first:getWeight(), first:getPriority() }, { 0, 1, 1, 0 })
    first:increaseWeight(2.9)
    first:setPriority(-4.9)
    test.equal({ first:getWeight(), first:getPriority(), first:getPos().x, first:getPhysics():getPos().x }, { 3, -4, 0.25, 160 })
    test.equal(points:countPoints(2, ap.PTT_SPHERE, ap.PS_INACTIVE), 1)
    test.equal(points:countPoints(2, 0x90001, ap.PS_INACTIVE), 0)

    local physics, sound = first:getPhysics(), first:getSound()
    first:forceDelete()
    test.waitFrames(1)
    test.equal({ first:id(), physics:getPos(), sound:pointHit(), points:getPoint(1, 0) }, {})
end)

test.case("a component answers through its interface, and its handle dies when it is replaced", function()
    local point = add(1)
    local shot = ap.ShootPhysics.create(vec(0, 2), vec(10, 20), 8)
    test.isNil(shot.getPos)
    ap.IPhysics.update(shot, 1000)
    test.equal(ap.IPhysics.getDistance(shot), 8000, "it needs no point to move")
    points:setComponentToActionPoint(point, shot)
    test.equal({ point:getPhysicType(), point:getDistance() }, { ap.PP_SHOOT, 8000 })
    points:setActionPointComponent(point, ap.PP_FIXED, nil, nil, "unused")
    test.isNil(ap.IPhysics.getPos(shot))

    local star = ap.ShurikenAttackPhysics.create(vec(0.5, 0.25), vec(10, 20), vec(2, 3))
    test.equal({ ap.IPhysics.getPos(star).x, ap.IPhysics.getPos(star).y, ap.IPhysics.getSpeed(star).y }, { 320, 90, 3 })

    test.isNil(point:getTrail())
    points:setPointTrail(point, ap.APT_DUMMY, nil, 1, nil)
    test.isNil(getmetatable(test.isTrue(point:getTrail())))

    local touch = ap.touch.SphereTouchTail.create(ap.PTT_SPHERE, 5, nil)
    test.equal({ ap.ITouch.canHit(touch), ap.ITouch.isTouchUp(touch), ap.ITouch.getLastUpdateCount(touch) }, { true, false, 0 })
end)

test.case("a trail's physics wait, and then speed up towards the centre of the screen", function()
    local trail = ap.TrailPhysics.createByPos(vec(0, 180), 100, 50, 1, 0)
    for _, x in ipairs({ 0, 100, 250 }) do
        ap.IPhysics.update(trail, 1)
        local position = ap.IPhysics.getPos(trail)
        test.equal({ position.x, position.y }, { x, 180 })
    end
end)

test.case("coordinates convert, from any kind of vector", function()
    local pixel = math.Vector3.new_local()
    pixel.x, pixel.y = 320, 90
    local ucs = ap.screenToUCS(pixel)
    test.equal({ ucs.x, ucs.y, ap.UCSToScreen(ucs).y }, { 0.5, 0.25, 90 })
    test.isNil(ap.screenToUCS(nil))
end)
