-- A start-up script that prints, numbered, what a handler hears of the movie's button.

local names = {}
for _, name in ipairs({ "Enter", "Leave", "Down", "Up", "DragX", "DragY", "DragEnter", "DragLeave", "SwipeRight" }) do
    names[ui["InputCode_Cursor" .. name]] = name
end
names[ui.InputCode_Reject] = "Reject"

local count = 0
Handler = class(ui.InputHandler)

function Handler:processInput(code, value, x, y)
    count = count + 1
    -- The speed at the end of a drag depends on the frame rate.
    if code == ui.InputCode_CursorDragLeave then
        x, y = 0, 0
    end
    print(string.format("input %d: %s %d %.0f %.0f", count, names[code], value, x * 640, y * 360))
end

menu = swf.FlashRef:new_local("menu")
handler = Handler()
local adaptor = ui.InputProxy.getAdapter(handler.this)
adaptor:addFlashInstanceCharacterHandler(menu:getFlashInstance(), "play")
-- The button counts again once there is no rectangle.
adaptor:setCursorRect(0, 0, 1, 1)
adaptor:clearCursorRect()
ui.InputProxy.instance():addHandler(handler.this)
ui.InputProxy.instance():addCursorHandler(handler.this)

startThread(function()
    Wait()
    Wait()
    print("the button is drawn")
end)
