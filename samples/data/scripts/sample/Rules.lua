-- The numbers of the game. Times are seconds, and places are fractions of the screen.

Rules = {
    fullHealth = 100,

    -- By weight, which is the number of orbs that were fused.
    orbs = {
        { movie = "orb1", damage = 8, score = 100, color = { 0.2, 0.6, 1 } },
        { movie = "orb2", damage = 20, score = 300, color = { 0.3, 1, 0.6 } },
        { movie = "orb3", damage = 34, score = 600, color = { 1, 0.7, 0.2 } },
    },
    orbPlaces = { { 0.15, 0.75 }, { 0.275, 0.82 }, { 0.405, 0.85 }, { 0.595, 0.85 }, { 0.725, 0.82 }, { 0.85, 0.75 } },
    orbReturnTime = 0.6,
    orbFlightTime = 0.45,

    boltPlaces = { { 0.25, 0.45 }, { 0.78, 0.4 }, { 0.35, 0.58 }, { 0.68, 0.55 } },
    boltFlightTime = 1.8,
    parryScore = 50,

    practiceCastPause = 3,
    practiceDamage = 15,

    -- How far the player's hand and the rival are from the eye.
    nearDepth = 2.5,
    farDepth = 8,

    -- A loading screen that went sooner would only flicker.
    shortestLoading = 0.6,

    -- For the rival a frame counts as this much at most, so that a hitch gives him no head start.
    longestStep = 1 / 30,
}

-- The engine wants every parameter of the action points, also those of components that we don't use.
function Rules.tuneActionPoints()
    ap.Manager.instance():setPhysicsParams(luax.Table({
        pointScale = artScale(), pointHitAreaScale = 0.1, fingerRadiusAttack = 100, UCSfusionRadius = 0.1,
        fixedLifeTime = 600, slightlyMovingRadius = 7 * artScale(),

        centerPos = { 0.5, 0.5 }, centerDelta = 0, startSpeed = 0, acceleration = 0, accelerationRadial = 0,
        maxSpeed = 0, shootSpeed = 0, maxShootSpeed = 0, looseSpeed = 0, looseDistance = 0, drawTime = 0, waitTime = 0,
        fingerRadiusError = 0, pointAttackCatchScale = 1, scalingFlashNear = 1, scalingFlashFar = 1,
        visibleDamage = false, pointDrawHitArea = false, enableDalvek = false, appear = "", disappear = "",
    }))
end
