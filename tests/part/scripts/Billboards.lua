loadAndImport("Stage.lua")

local WHITE = "Textures/white.tex"
local movie = swf.FlashRef:new_local("badge")

test.case("billboards and overlays show where they are put", function()
    vfx.Billboard.create(WHITE, vector(4, 0), 1, 1, false, rgba(7, -1, 0, 1), 0)
    vfx.Billboard.create(WHITE, vector(4, 0), 1, 1, true, rgba(0, 0, 1, 0.5), 0.1)
    local near = vfx.Billboard.create(WHITE, math.Vector4:new_local(), 2, 1, false, rgba(0, 1, 0, 1), 5)

    local library = part.ext.Manager.instance()
    local carrier = library:createEmitter("flame")
    carrier:startStopping()
    local badge = movie:getFlashInstance()
    local overlay = vfx.FlashOverlay:new(badge, carrier:getSceneNode())
    local idle = vfx.FlashOverlay:new_local(badge, nil)
    asset.setPos(carrier:getSceneNode(), vector(-4, 2))
    test.waitForShot("shown.png")

    -- The movie stays where its node was last.
    near:destroy()
    asset.setPos(carrier:getSceneNode(), vector(-4, -2))
    test.waitFrames(1)
    library:destroyEmitter(carrier)
    test.waitForShot("changed.png")
    overlay:delete()
    test.isTrue(idle and isDead(overlay))
end)

test.case("a billboard needs its texture", function()
    test.isNil(vfx.Billboard.create("Textures/missing.tex", vector(0, 0), 1, 1, false, rgba(1, 1, 1, 1), 0))
    test.contains(test.log(), "Failed to load texture Textures/missing.tex")
end)
