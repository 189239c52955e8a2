-- Handlers that change points, lists and components at random, the running one above all.
tune({ fixedLifeTime = 0.3, fingerRadiusAttack = 300, UCSfusionRadius = 0.3, drawTime = 0.1 })

-- Lua's own generator differs between C libraries.
local generator = math.RandGen.new_local()
generator:reset(17)

local function pick(choices)
    return choices[generator:getIntInRange(1, #choices)]
end

local function anywhere()
    return vec(generator:getFloatInRange(0, 1024), generator:getFloatInRange(0, 512))
end

counts = {}
-- Handles of points and components, most of which die along the way.
kept = {}
local keptPoints = {}
local handlers = {}

local function keep(handle)
    kept[#kept + 1] = handle
    return handle
end

local function add(list)
    if points:countPoints(list, 0x70001, ap.PS_ACTIVE) < 15 then
        local place = anywhere()
        keptPoints[#keptPoints % 50 + 1] = keep(spawn(place.x, place.y, {
            list = list,
            physics = pick({ ap.PP_FIXED, ap.PP_SLIGHTLY_MOVING, ap.PP_TRAIL }),
            touch = pick({ ap.PTT_SPHERE, ap.PTT_CUTTING }),
            generator = pick({ ap.PG_WAIT, ap.PG_INSTANT }),
            hit = ap.PH_SHOOT_HIT,
            drawing = pick({ ap.PD_FLASH, ap.PD_SCALE_FLASH, false }),
            event = "onCaught",
        }))
    end
end

function refill()
    add(1)
    add(2)
end

local function install(point, component)
    points:setComponentToActionPoint(point, keep(component))
end

local deeds = {
    function(point) point:deactivate() end,
    function(point) point:forceDelete() end,
    function(point) points:removePoint(pick({ 1, 2 }), point:id() or -1) end,
    function(point) become(point, pick({ ap.PP_FIXED, ap.PP_LOOSE, ap.PP_TRAIL, ap.PH_SHOOT_HIT, ap.PG_WAIT })) end,
    function(point) points:setActionPointComponent(point, ap.PTT_SPHERE, "onCaught", nil, nil) end,
    function(point) points:setPointTrail(point, ap.APT_RECT, "Textures/white.tex", 1, red) end,
    function(point) install(point, ap.ShurikenShootPhysics.create(anywhere(), anywhere(), 0)) end,
    function(point) install(point, ap.trail.ZTrail.create(9, "Textures/white.tex", red, 1, 4, 0.2)) end,
    function(point) install(point, ap.drawing.ComplexDrawing.create(luax.Table({ pick(kept), pick(kept) }))) end,
    function(point) install(point, ap.ShootPhysicZ.create(anywhere(), anywhere(), 0.1, 1, 2, luax.Object(handlers.onArrival))) end,
    function(point) points:setComponentToActionPoint(point, pick(kept)) end,
    function(point) ap.IPhysics.getPos(keep(point:getPhysics())) end,
    function() tune({}) end,
    function() collectgarbage("step") end,
    refill,
}
for _, physics in ipairs({ ap.PP_FOLLOW, ap.PP_FOLLOW, ap.PP_SHURIKEN_ATTACK }) do
    deeds[#deeds + 1] = function(point)
        become(point, ap.PTT_DUMMY)
        become(point, physics)
    end
end

for _, event in ipairs({ "onCaught", "onFusion", "onFixedTimeout", "onLooseFinish", "onOutOfScreen", "onTouchUp",
                         "onShootSuccess", "onShootFailed", "onHit", "onWall", "onArrival" }) do
    counts[event] = 0
    handlers[event] = function(point)
        counts[event] = counts[event] + 1
        assert(point:id())
        pick(deeds)(point)
        pick(deeds)(pick(keptPoints))
    end
    listener[event] = function(_, point) handlers[event](point) end
    listener2[event] = listener[event]
end
