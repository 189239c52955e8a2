loadAndImport("Stage.lua")

test.case("effects forget the state that has closed", function()
    if not test.readFile("before.png") then
        vfx.AnimColor.create(showStatue(), rgba(1, 0, 0, 1), 1e9, curve({ 0, 1 }, { 1, 1 }))
        local effect = vfx.Particle.create("flame")
        effect:play(luax.Object(function() end))
        effect:stop()
        test.waitForShot("before.png")
        terminate.restartScripts()
        test.waitUntil(function() return false end, "the restart")
    end
    test.waitForShot("after.png")
    test.isNil(test.log():find("luax::Function", 1, true), "a complaint about the old callback")
end)
