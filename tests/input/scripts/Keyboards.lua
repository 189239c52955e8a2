-- GameTest.cpp's events type on both keyboards. Each step of theirs ends with the back key, and the script
-- sets up the next one in that very frame.

local menu = swf.FlashRef:new_local("menu")

-- The translation of a key, as a wide string.
local function wide(key)
    menu:getFlashInstance():setTextByLabel("caption", key)
    return menu:getFlashInstance():getLabelController("caption"):getTextW()
end

local keyboard = ui.OnScreenKeyboard.instance()
local bytes, deletions, closings, lines = "", 0, 0, {}
local typed = {}

keyboard:setCharAddCallback(luax.Object(function(byte)
    assert(#byte == 1)
    bytes = bytes .. byte
end))
keyboard:setCharDeleteCallback(luax.Object(function()
    bytes, deletions = bytes:sub(1, -2), deletions + 1
end))
keyboard:setKeyboardCloseCallback(luax.Object(function()
    closings = closings + 1
end))
net.Manager.instance():getLuaEventHandler():registerListener("inputText", luax.Object(function(message)
    lines[#lines + 1] = input.extractTextMessage(message)
end))

local steps = {
    function()
        typed[1] = { bytes, deletions }
        keyboard:hide()
        keyboard:hide()
        keyboard:show()
    end,
    function()
        typed[2] = { #bytes, deletions }
        keyboard:hide()
        input.setPlayerNameToKeyboard(wide("firstName"))
        input.enableKeyboard(true)
        input.enableKeyboard(true)
        keyboard:show()
        keyboard:hide()
    end,
    function()
        input.setPlayerNameToKeyboard(wide("secondName"))
    end,
    function()
        input.setEnterToKeyboard()
        input.setEnterToKeyboard()
        input.setPlayerNameToKeyboard(wide("longName"))
        input.setEnterToKeyboard()
        input.enableKeyboard(false)
    end,
    function()
        -- The game ends with a keyboard up.
        keyboard:show()
    end,
}

Handler = class(ui.InputHandler)
function Handler:processInput()
    table.remove(steps, 1)()
end
handler = Handler()
ui.InputProxy.instance():addHandler(handler.this)
keyboard:show()

test.case("the byte keyboard mirrors its text", function()
    test.waitUntil(function() return #steps == 0 end, "the back key")
    test.equal(typed[1], { "añ€", 4 })
    test.equal(typed[2], { #"añ€" + 2 * 1600 - 2000, 4 + 2000 }, "after a new show, and more than the field holds")
    test.equal(closings, 3)
end)

test.case("the line keyboard sends the name and the text", function()
    test.equal(#lines, 3)
    test.isTrue(str.compareW(lines[1], wide("firstLine")))
    test.isTrue(str.compareW(lines[2], wide("secondLine")))
    test.equal(str.getLengthWLua(lines[3]), 100)
    test.isNil(input.extractTextMessage(nil))
end)
