-- GameTest.cpp's events drag six fingers, take a picture and press the back key.

local game = input.GameInput.instance()
game:setTrail(0.1, "Textures/glow.tex", gfx.Color:new_local(1, 0.5, 0, 1))
game:setTrail(0.5, "Textures/glow.tex", nil)
game:updateTrail(0.5, nil, gfx.Color:new_local(1, 1, 1, 1))
game:enableTrail(true)

Handler = class(ui.InputHandler)
function Handler:processInput()
    game:enableTrail(true)
    game:enableAlphaDying()
end
handler = Handler()
ui.InputProxy.instance():addHandler(handler.this)

test.case("the trails stand still for the picture", function()
    local longest = 0
    test.waitUntil(function()
        longest = math.max(longest, game:getCurrentMaxTrailLength())
        return game:getTouchPos().x * 640 > 499
    end, "the end of the drag")
    game:enableTrail(false)
    test.isTrue(longest > 0)
    test.equal(game:getTouchLength(5), 0)
end)
