loadAndImport("Stage.lua")

local statue = showStatue()

test.case("effects change the statue's look", function()
    statue:playVfxOnNode("head")
    statue:stopVfxOnNode("head")
    test.waitForShot("plain.png")

    statue:playVfxOnNode("head")
    local tint = vfx.AnimColorConst.createForSubMesh(statue, "left", rgba(0, 1, 0, 1))
    test.waitForShot("tinted.png")

    statue:stopAllVfx()
    tint:destroy()
    local light, brighter = vfx.LightMultiplier.create(statue, 2), vfx.LightMultiplier.create(statue, 3)
    brighter:destroy()
    test.waitForShot("lit.png")

    statue:playVfxByTypePrefix("fl")
    -- The animator follows an exchange of the tables, and outlives their holder. It stays half-way between two keys.
    vfx.LightMultiplier.destroy(light)
    local keys = curve({}, {})
    vfx.AnimColor.create(statue, rgba(1, 0, 0, 0), 1e9, keys)
    keys.x, keys.y = luax.Table({ -1, 1 }), luax.Table({ 0.25, 0.75 })
    test.waitFrames(1)
    local values = keys.y:asLuaTable()
    keys = nil
    collectgarbage()
    test.waitForShot("animated.png")

    statue:stopVfxByType("flame")
    values[1], values[2] = 0, "no number"
    test.waitForShot("restored.png")
end)

test.case("a submesh must exist, and have a name of at most 127 characters", function()
    for _, name in ipairs({ "missing", string.rep("r", 128) }) do
        test.isNil(vfx.AnimColorConst.createForSubMesh(statue, name, rgba(1, 1, 1, 1)))
        test.isNil(vfx.AnimColor.createForSubMesh(statue, name, rgba(1, 1, 1, 1), 1, curve({}, {})))
    end
end)

test.case("an animator ends with its time", function()
    local start = gm_time.Timer.instance():getTime()
    local animator = vfx.AnimColor.createForSubMesh(statue, "left", rgba(1, 1, 1, 1), 0.05, curve({ 1 }, { 1 }))
    test.waitUntil(function() return isDead(animator) end, "the animator's end")
    test.isTrue(gm_time.Timer.instance():getTime() - start >= 0.049)
end)

test.case("effects let go of an asset that is freed", function()
    local copy = statue:clone()
    local tint = vfx.AnimColorConst.create(copy, rgba(1, 1, 1, 1))
    local animator = vfx.AnimColor.create(copy, rgba(1, 1, 1, 1), 1e9, curve({ 1 }, { 1 }))
    local light = vfx.LightMultiplier.create(copy, 1)
    copy:playAllVfx()
    copy:deleteInst()
    test.waitFrames(2)
    test.isTrue(isDead(tint) and isDead(animator))
    light:destroy()
end)
