-- A bout that GameTest.cpp's fingers play on a screen of 640 by 360.
local points = ap.Manager.instance()

local function vec(x, y)
    local vector = math.Vector2.new_local()
    vector.x, vector.y = x, y
    return vector
end

-- The shot is slow and wide, so that it can't jump over the wall in a long frame.
points:setPhysicsParams(luax.Table({
    pointScale = 0.4, pointHitAreaScale = 1.5, shootSpeed = 120, fingerRadiusAttack = 100, fingerRadiusError = 20,
    UCSfusionRadius = 0.05, fixedLifeTime = 10000,
}))

local assets = asset.AssetManager.instance()
assets:load("scenery")
local scenery = assets:getAsset("scenery")
assets:addToScene(scenery, asset.SCENE_ID_SCENE, false)
local wall, goal = target.Target.new_local(), target.Target.new_local()
wall:addArea(asset.getL2W(scenery:findNode("wall")), vec(0, -2), 0, 4, "onWall")
goal:addArea(asset.getL2W(scenery:findNode("goal")), vec(0, 0), 1, 0, "onGoal")

local names = {}
local function spawn(name, x, touch, event)
    local place = ap.screenToUCS(vec(x, 60))
    local point = points:getPoint(1, points:addPoint(1, nil, place, ap.PP_FIXED, touch, ap.PG_INSTANT, ap.PH_DUMMY, event))
    points:setPointDrawing(point, ap.PD_FLASH, "orb", "in", "out", nil, nil)
    point:activate()
    names[point:id()] = name
    return point
end

local first = spawn("first", 100, ap.PTT_SPHERE, "onCaught")
spawn("second", 300, ap.PTT_SPHERE, "onCaught")
spawn("third", 500, ap.PTT_CUTTING_ERROR, "onCut")

local function become(point, code, direction)
    points:setActionPointComponent(point, code, nil, direction, nil)
end

local story = {}
local function note(point, what)
    story[#story + 1] = names[point:id()] .. " " .. what
end

local listener = {}
local aimedAt = wall
points:registerListener(1, luax.Object(listener))

function listener:onCaught(point, finger)
    note(point, "caught by " .. finger)
    become(point, ap.PTT_DUMMY)
    become(point, ap.PP_FOLLOW)
end

function listener:onFusion(point, other)
    note(point, "takes in " .. names[other:id()])
    point:increaseWeight(other:getWeight())
    other:deactivate()
end

function listener:onCut(point, finger)
    note(point, "cut by " .. finger)
    point:deactivate()
end

function listener:onTouchUp(point)
    note(point, "thrown")
    become(point, ap.PP_SHOOT)
    become(point, ap.PH_SHOOT_HIT)
    points:setPointTrail(point, ap.APT_RECT, "Textures/white.tex", 0.5, gfx.Color.new_local(1, 0, 0, 1))
    ap.trail.DynamicRectTrail.changeLifeTime(point:getTrail(), 60000)
end

function listener:onWall(point, direction)
    note(point, ("bounces to %.1f, %.1f"):format(direction.x, math.abs(direction.y)))
    become(point, ap.PP_SHOOT, direction)
    become(point, ap.PH_SHOOT_HIT)
    aimedAt = goal
end

function listener:onGoal(point)
    note(point, "hits with weight " .. point:getWeight())
    become(point, ap.PP_FIXED)
    aimedAt = nil
end

test.case("the bout takes its course", function()
    test.waitUntil(function()
        aimedAt:detectHit()
        return not aimedAt or not first:id()
    end, "the shot to end")
    test.equal(story, {
        "first caught by 0",
        "second caught by 1",
        "first takes in second",
        "third cut by 2",
        "first thrown",
        "first bounces to 1.0, 0.0",
        "first hits with weight 2",
    })
end)
