local manager = asset.AssetManager.instance()

local function place(reference, y)
    local position = math.Vector3.new_local()
    position.y = y
    asset.setPos(reference:getRoot(), position)
end

assert(manager:load("assets/slider"))
local original = manager:getAsset("assets/slider")
local clone = original:clone()
place(original, 0)
cam.GameCamera.instance():set(original:findSceneCamera("front"))
place(original, 1)
place(clone, -1)
assert(manager:addToScene(original, asset.SCENE_ID_SCENE, true))
assert(manager:addToScene(clone, asset.SCENE_ID_CHAR, true))

test.case("the clone slides, and its listener hears it arrive once", function()
    local heard = {}
    for _, reference in ipairs({ original, clone }) do
        reference:getLuaAnimEventHandler():registerListener("arrived", luax.Object(function(name)
            heard[#heard + 1] = name
        end))
    end
    test.waitForShot("before.png")
    -- Fast enough to arrive within a frame or two, however slow the machine is.
    clone:setAnimRate(10)
    test.isTrue(clone:tryAnimTransition("slide"))
    test.waitForShot("after.png")
    test.equal(heard, { "arrived" })
    test.equal({ original:getAnimState(0), clone:getAnimState(0) }, { "rest", "slide" })
end)
