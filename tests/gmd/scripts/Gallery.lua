local manager = gmd.Manager.instance()

function shutdown()
    print("the first state has ended")
end

-- What the first state has added must go with it.
if not test.log():find("the first state has ended") then
    manager:add(gmd.Rect.create():solid(true):color3f(1, 0, 1))
    terminate.restartScripts()
    test.case("the scripts restart", function() test.waitFrames(2) end)
    return
end

for _, primitive in ipairs({
    gmd.Rect.create():rect(0.02, 0.03, 0.12, 0.2):solid(true):color4f(1, 0, 0, 1),
    gmd.TexturedRect.create():from(0.14, 0.03):to(0.24, 0.2):color3f(0, 1, 1),
    gmd.Circle.create():pos(0.3, 0.12):size(0.08):color3f(1, 1, 0),
    gmd.LineUcs.create():from(0.37, 0.03):to(0.45, 0.2),
    gmd.Text.create():text("Debug text, wrapped in its box"):rect(0.5, 0.03, 0.72, 0.25):wrap(true):border(true):scale(2),
    gmd.Sphere.create():pos(5, -1, 0):size(1.2):color3f(0, 1, 0),
    gmd.Box.create():from(3, -2, -1):to(1.5, 0, 1),
    gmd.Cylinder.create():pos(-2, -2, 0):size(0.8):height(2):color3f(1, 0.5, 0),
    gmd.Line3d.create():from(-4, -2, 0):to(-6, 0, 0),
    gmd.Mark.create():text("a mark\nof two lines"):pos(-4, -2.5, 0):scale(2),
}) do
    manager:add(primitive)
end

test.case("the gallery is shown", function() end)
