-- What the scripts of this folder share.

function vector(x, y, z)
    local result = math.Vector3:new_local()
    result.x, result.y, result.z = x, y, z or 0
    return result
end

function rgba(r, g, b, a)
    return gfx.Color:new_local(r, g, b, a)
end

function curve(x, y)
    return vfx.SplineTable:new_local(luax.Table(x), luax.Table(y))
end

function isDead(handle)
    return isVoidPtrNull(toVoidPtr(handle))
end

-- Puts the statue on the stage, and gives a reference to it.
function showStatue()
    local assets = asset.AssetManager.instance()
    assets:load("statue")
    local statue = test.isTrue(assets:getAsset("statue"), "the statue")
    assets:addToScene(statue, 1, false)
    return statue
end
