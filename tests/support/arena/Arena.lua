-- The scripts' side of the action-point tests.
points = ap.Manager.instance()

tuning = {
    centerPos = { 0.5, 0.5 }, startSpeed = 80, acceleration = 64, maxSpeed = 1, drawTime = 0.5, waitTime = 0.25,
    accelerationRadial = 0, centerDelta = 40, visibleDamage = false, pointScale = 1, pointHitAreaScale = 0.4,
    pointAttackCatchScale = 1, pointDrawHitArea = false, enableDalvek = false, maxShootSpeed = 0, shootSpeed = 400,
    fingerRadiusAttack = 40, fingerRadiusError = 100, looseSpeed = 80, looseDistance = 25, scalingFlashNear = 1,
    scalingFlashFar = 3, UCSfusionRadius = 0.125, appear = "", disappear = "", fixedLifeTime = 1000,
    slightlyMovingRadius = 8,
}

-- Changes some of the parameters.
function tune(changes)
    for key, value in pairs(changes) do
        tuning[key] = value
    end
    points:setPhysicsParams(luax.Table(tuning))
end
tune({})

function vec(x, y)
    local vector = math.Vector2.new_local()
    vector.x, vector.y = x, y
    return vector
end

-- Adds an active point at a pixel. `options` may name its list, its codes, its touch event and a movie's code, and ask
-- for it to stay inactive. Its physics may also be a component.
function spawn(x, y, options)
    local o = options or {}
    local list = o.list or 1
    local code = type(o.physics) == "number" and o.physics or ap.PP_FIXED
    local point = points:getPoint(list, points:addPoint(list, nil, ap.screenToUCS(vec(x, y)), code,
        o.touch or ap.PTT_DUMMY, o.generator or ap.PG_INSTANT, o.hit or ap.PH_DUMMY, o.event))
    if type(o.physics) == "userdata" then
        points:setComponentToActionPoint(point, o.physics)
    end
    if o.drawing then
        points:setPointDrawing(point, o.drawing, "orb", "in", "out", nil, nil)
    end
    if not o.inactive then
        point:activate()
    end
    return point
end

-- Replaces a component by its code.
function become(point, code)
    points:setActionPointComponent(point, code, nil, nil, nil)
end

-- The listeners of the two lists, which start without methods.
listener, listener2 = {}, {}
points:registerListener(1, luax.Object(listener))
points:registerListener(2, luax.Object(listener2))
