local manager = gmd.Manager.instance()

local function isDead(primitive)
    return isVoidPtrNull(primitive)
end

test.case("a primitive survives the collector, and is listed until it is removed or destroyed", function()
    local circle = gmd.Circle.create():pos(0.5, 0.5):size(0.1)
    collectgarbage()
    manager:add(circle)
    manager:add(circle)
    test.isTrue(manager:has(circle))
    manager:rem(circle)
    test.equal({ manager:has(circle), isDead(circle) }, { false, false })
    test.isNil(circle.isDummy)
    gmd.Circle.safeDestroy(circle)
    test.isTrue(isDead(circle))
    test.isNil(circle:size(1))
end)

test.case("what is put dies once, with its entry", function()
    local brief, lasting = gmd.Sphere.create(), gmd.Box.create()
    local briefEntry, lastingEntry = manager:put(brief), manager:put(lasting):lifetime(1000)
    test.equal(toVoidPtr(manager:put(brief)), toVoidPtr(briefEntry))
    test.waitUntil(function() return isDead(brief) end, "the sphere to expire")
    test.isNil(briefEntry:lifetime(1))
    test.isTrue(manager:has(lasting))
    gmd.Primitive.safeDestroy(lasting)
    test.isTrue(isDead(lastingEntry))
    test.waitFrames(2)
end)

test.case("a flood of shapes ends in a dummy, which nothing frees", function()
    local flood = {}
    repeat
        flood[#flood + 1] = gmd.Axes.create()
    until gmd.Primitive.isDummy(flood[#flood])
    local dummy = flood[#flood]
    manager:put(dummy):lifetime(5)
    test.equal(manager:has(dummy), false)
    for _, axes in ipairs(flood) do
        axes:transform(math.Matrix43.new_local()):delete()
    end
    test.equal({ isDead(flood[1]), isDead(dummy) }, { true, false })
end)

test.case("a text tells its box and its size", function()
    local text = gmd.Text.create():rect(0.25, 0.5, 0.75, 1):text("text")
    local box = r3dRECT.new_local()
    text:getRectR3d(box)
    test.equal({ box.x1, box.y1, box.x2, box.y2 }, { 0.25, 0.5, 0.75, 1 })
    local width = text:getWidth()
    test.isTrue(width > 0)
    test.near(text:font(nil):scale(2):getWidth(), 2 * width)
    test.equal(text:text(nil):getWidth(), 0)
end)

test.case("nil clears a value or shows nothing, and the chain goes on", function()
    local text = gmd.Text.create():text("text"):textw(nil)
    test.equal(text:getWidth(), 0)
    local rect = gmd.TexturedRect.create():texture(gfx.tex.CommonTexture.instance():getWhiteTexture()):texture(nil)
    test.isTrue(rect:from(0, 0))
    test.isTrue(manager:put(nil):lifetime(1))
end)

test.case("the debug information switches its render set", function()
    test.isTrue(manager:isRenderSet(nil))
    for _, visible in ipairs({ true, false }) do
        dbg.Dbg.setDebugInfoVisibility(visible)
        test.equal(manager:isRenderSet("MessageTracer"), visible)
    end
end)

test.case("the cheat input is off until it is enabled", function()
    local cheats = dbg.CheatInput.instance()
    test.equal(cheats:isEnabled(), false)
    cheats:registerListener(luax.Object({}))
    cheats:setEnabled(true)
    test.waitFrames(1)
    test.equal(cheats:isEnabled(), true)
    cheats:unregisterListener()
end)
