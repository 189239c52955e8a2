local NAME = "assets/slider"
local manager = asset.AssetManager.instance()
local camera = cam.GameCamera.instance()

assert(manager:load(NAME))
local source = manager:getAsset(NAME)

local function vector(x, y, z)
    local result = math.Vector3.new_local()
    result.x, result.y, result.z = x, y, z
    return result
end

local function expectAt(position, x, y, z)
    test.near(position.x, x, 1e-3, "x")
    test.near(position.y, y, 1e-3, "y")
    test.near(position.z or 0, z or 0, 1e-3, "z")
end

local function slideIn(reference, listener)
    manager:addToScene(reference, asset.SCENE_ID_SCENE, false)
    reference:getLuaAnimEventHandler():registerListener("arrived", luax.Object(listener))
    reference:setAnimState("slide")
end

test.case("each way of placing a node shows in its child", function()
    local cases = {
        { function(node) asset.rotateX(node, 90) end, 1, -3, 2 },
        { function(node) asset.rotateY(node, 90) end, 3, 2, -1 },
        { function(node) asset.rotateZ(node, 90) end, -2, 1, 3 },
        { function(node) asset.setPos(node, vector(10, 0, 0)); asset.scale(node, 2) end, 12, 4, 6 },
        { function(node) asset.orientYBy(node, vector(5, 0, 0), vector(0, 1, 0)) end, 2, 3, 1 },
        { function(node) asset.setPos(node, vector(4, 0, 0)); asset.setLookAt(node, vector(0, 0, 0)) end, -3, 2, -3 },
    }
    for _, case in ipairs(cases) do
        local clone = source:clone()
        local child = clone:findNode("eye")
        case[1](clone:getRoot())
        asset.setPos(child, vector(1, 2, 3))
        expectAt(asset.getPos(child), unpack(case, 2))

        asset.scale(clone:getRoot(), 5)
        expectAt(asset.getPos(child), unpack(case, 2))
        clone:deleteInst()
    end
end)

test.case("nodes are attached and detached, but never to their own subtree", function()
    local parent, child = source:clone(), source:clone()
    asset.setPos(parent:getRoot(), vector(1, 0, 0))
    asset.attach(child:getRoot(), parent:findNode("eye"))
    asset.attach(parent:getRoot(), child:findNode("block"))
    expectAt(asset.getPos(child:getRoot()), 1, 0, 10)
    expectAt(asset.getPos(parent:getRoot()), 1, 0, 0)
    asset.detach(child:getRoot())
    expectAt(asset.getPos(child:getRoot()), 0, 0, 0)
    test.isTrue(isLocalPtr(asset.getL2W(child:getRoot())))
end)

test.case("the game camera follows a scene camera, and points are projected through it", function()
    local root = source:getRoot()
    asset.setPos(root, vector(0, 0, 0))
    camera:set(source:findSceneCamera("front"))
    expectAt(camera:getPos(), 0, 0, 10)
    expectAt(asset.getScreenPos(root, vector(2, 0, 0)), 0.75, 0.5)
    expectAt(asset.getScreenPos(root, vector(8, 9, 0)), 1, 0)
    expectAt(asset.getScreenPos2(root, vector(8, 9, 0)), 1.5, -1.5)
    expectAt(asset.getScreenPos2(root, vector(1, 1, 10)), 0, 0)
    camera:set(nil)
    expectAt(camera:getPos(), 0, 0, -10)
end)

test.case("a shaker moves what is seen, but not the camera's place, and its handle dies when it is stopped", function()
    local parameters = luax.Table({ time = 1000, amplitude = 1, count = 3000, rotate = 0 })
    local shaker = camera:startShaker(parameters)
    local root = source:getRoot()
    test.waitUntil(function() return math.abs(asset.getScreenPos(root, vector(0, 0, 0)).y - 0.5) > 0.01 end)
    expectAt(camera:getPos(), 0, 0, -10)
    for _ = 2, 32 do
        test.isTrue(camera:startShaker(parameters))
    end
    test.isNil(camera:startShaker(parameters))
    camera:stopShaker(shaker)
    test.isTrue(isVoidPtrNull(shaker))
    camera:stopShaker(shaker)
    camera:stopAllShake()
end)

test.case("handles die with their instance, and odd names match nothing", function()
    local clone = source:clone()
    local handles = { clone, clone:getRoot(), clone:findSceneCamera("front"), clone:getLuaAnimEventHandler() }
    test.isNil(clone:findNode(nil))
    test.isNil(clone:findNode(string.rep("x", 5000)))
    clone:setSubMeshVisibility(nil, true)
    test.equal({ clone:hasAnimState(nil), clone:getAnimStateMachineIndex(nil) }, { false, 0 })
    test.equal({ clone:getAnimStateMachinesCount(), clone:getMeshName() }, { 1, NAME })
    clone:deleteInst()
    for _, handle in ipairs(handles) do
        test.isTrue(isVoidPtrNull(handle))
    end
    test.equal({ manager:load(nil), manager:addToScene(clone, 0, true), manager:addToScene(source, -1, true) },
               { false, false, false })
end)

test.case("a listener is looked at only when its event starts", function()
    source:getLuaAnimEventHandler():registerListener("never", luax.Object(5))
    test.isNil(test.log():find("Wrong value type", 1, true))
end)

test.case("a listener may unregister itself, and remove or delete members of the scene", function()
    local clones, heard = {}, {}
    for i = 1, 4 do
        clones[i] = source:clone()
    end
    local actions = {
        function() clones[1]:deleteInst(); clones[2]:deleteInst() end,
        function() end,
        function() manager:removeFromScene(clones[3], asset.SCENE_ID_SCENE) end,
        function() clones[4]:getLuaAnimEventHandler():unregisterListener("arrived") end,
    }
    for i, action in ipairs(actions) do
        slideIn(clones[i], function()
            heard[#heard + 1] = i
            action()
        end)
    end
    test.waitUntil(function() return #heard >= 3 end)
    table.sort(heard)
    test.equal(heard, { 1, 3, 4 })
end)

test.case("a listener may unload the very file that is playing", function()
    local other = "assets/second"
    assert(manager:load(other))
    local reference = manager:getAsset(other)
    slideIn(reference, function()
        manager:unload(other)
        manager:deleteAssetRef(reference)
    end)
    test.waitUntil(function() return isVoidPtrNull(reference) end)
end)

test.case("a restart takes the old state's clones out of the scenes", function()
    for _ = 1, 32 do
        test.isTrue(manager:addToScene(source:clone(), asset.SCENE_ID_CHAR, false))
    end
    if not test.log():find("restarting with a full scene") then
        io.stderr:write("restarting with a full scene\n")
        terminate.restartScripts()
        test.waitFrames(1000)
    end
end)
