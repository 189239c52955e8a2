-- The life of particle effects, with the emitters of the sample data.

local function isDead(handle)
    return isVoidPtrNull(toVoidPtr(handle))
end

test.case("the sample's emitters load without complaint", function()
    test.isNil(test.log():find("vfx", 1, true))
end)

test.case("an effect runs from its creation, and its callback repeats while it is stopped", function()
    local effect = vfx.Particle.create("glow_trail")
    test.equal(effect:isStopped(), false)
    local calls = 0
    effect:play(luax.Object(function(caller)
        calls = calls + (toVoidPtr(caller) == toVoidPtr(effect) and 1 or 1000)
    end))
    effect:play(nil)
    effect:stop()
    test.waitFrames(3)
    test.equal(calls, 3)
    effect:play(nil)
    test.waitFrames(2)
    test.equal(calls, 3)

    local root = effect:getRoot()
    effect:destroy()
    test.isTrue(isDead(effect) and isDead(root))
end)

test.case("a forgotten effect calls back once, leaves its parent and is gone", function()
    local parent = vfx.Particle.create("glow_trail")
    local effect = vfx.Particle.create("spark_burst")
    asset.attach(effect:getRoot(), parent:getRoot())
    local calls = 0
    effect:playAndForget(luax.Object(function() calls = calls + 1 end))
    effect:playAndForget(nil)
    test.waitUntil(function() return isDead(effect) end, "the burst to end")
    test.equal(calls, 1)
    test.isNil(test.log():find("not detached", 1, true))
    -- It is still running when the game ends.
    parent:playAndForget(nil)
    parent:playAndForget(nil)
end)

test.case("a callback may destroy its own effect, and the next", function()
    for _, play in ipairs({ "play", "playAndForget" }) do
        local first, second = vfx.Particle.create("spark"), vfx.Particle.create("spark")
        first[play](first, luax.Object(function(self)
            self:destroy()
            self:destroy()
            second:destroy()
        end))
        first:stop()
        test.waitFrames(1)
        test.isTrue(isDead(first) and isDead(second), play)
    end
end)

test.case("a callback may replace its effect by one that is stopped too", function()
    local calls = 0
    local function replace(old)
        calls = calls + 1
        old:destroy()
        if calls < 100 then
            local effect = vfx.Particle.create("spark")
            effect:play(luax.Object(replace))
            effect:stop()
        end
    end
    replace(vfx.Particle.create("spark"))
    test.waitFrames(3)
    test.equal(calls, 4)
    calls = 100 -- ends the chain
end)

test.case("particles stand still behind the loading screen", function()
    local function hasParticlesAfterAWhile()
        local effect, clock = vfx.Particle.create("glow_trail"), gm_time.Timer.instance()
        local start = clock:getTime()
        test.waitUntil(function() return clock:getTime() - start > 0.15 end, "the time to pass")
        effect:stop()
        local hasParticles = not effect:isStopped()
        effect:destroy()
        return hasParticles
    end
    test.isTrue(hasParticlesAfterAWhile())
    gm.loadingScreenBegin(nil)
    test.equal(hasParticlesAfterAWhile(), false)
    gm.loadingScreenEnd()
end)

test.case("unknown emitters give nil", function()
    test.isNil(vfx.Particle.create("Spark"))
    test.contains(test.log(), "Failed to find emitters with prefix Spark")
    local library = part.ext.Manager.instance()
    test.isNil(library:createEmitter("spark"))
    test.equal(library:preloadEmitterParams("spark"), false)
    test.equal(library:preloadEmitterParams("glow_trail"), true)
end)

test.case("a system's handles die with it", function()
    local library = part.ext.Manager.instance()
    local system = library:createEmitter("glow_trail")
    local node = system:getSceneNode()
    system:startStopping()
    test.equal(system:isStopped(), true)
    system:start()
    test.equal(system:isStopped(), false)
    library:destroyEmitter(system)
    library:destroyEmitter(system)
    test.isTrue(isDead(system) and isDead(node))
end)

test.case("colours, spline tables and the plain textures", function()
    local colour = gfx.Color:new_local(1, 0.5, 0, 1)
    colour.r = 2
    test.equal({ colour.r, colour.g, colour.b, colour.a }, { 2, 0.5, 0, 1 })

    local keys = vfx.SplineTable:new_local(luax.Table({ 1 }), luax.Table({ 2 }))
    keys.x = keys.y
    keys.y = nil
    test.equal(keys.x:asLuaTable(), { 2 })
    test.isNil(keys.y:asLuaTable())

    local textures = gfx.tex.CommonTexture.instance()
    test.isTrue(toVoidPtr(textures:getWhiteTexture()) ~= toVoidPtr(textures:getBlackTexture()))
end)
