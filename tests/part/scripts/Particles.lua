loadAndImport("Stage.lua")

local function effectAt(prefix, x)
    local effect = test.isTrue(vfx.Particle.create(prefix), prefix)
    asset.setPos(effect:getRoot(), vector(x, 0))
    return effect
end

test.case("effects show until they end", function()
    local blended, additive = effectAt("blended", 4), effectAt("additive", 2)
    local stopped, forgotten = effectAt("flame", 0), effectAt("flame", -2)
    local library = part.ext.Manager.instance()
    local system = library:createEmitter("flame")
    asset.setPos(system:getSceneNode(), vector(-4, 0))
    test.waitForShot("playing.png")

    blended:destroy()
    additive:destroy()
    stopped:stop()
    forgotten:stopAndForget()
    system:startStopping()
    test.waitForShot("stopped.png")
    test.isTrue(stopped:isStopped() and system:isStopped() and isDead(forgotten))
end)
