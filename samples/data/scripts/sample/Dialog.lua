-- A movie with buttons: the menu, or the result of a duel.

local Button = class(ui.InputHandler)

-- `name` is that of the button's clip, and of the shapes that can be touched in it.
function Button:construct(movie, name, onClick)
    ui.InputHandler.construct(self)
    self.clip = movie:getMovieController(name)
    self.onClick = onClick
    ui.InputProxy.getAdapter(self.this):addFlashInstanceCharacterHandler(movie, name)
    ui.InputProxy.instance():addCursorHandler(self.this)
end

function Button:processInput(code)
    if code == ui.InputCode_CursorDown then
        self.isPressed = true
        self.clip:gotoFrameByLabel("down")
    elseif code == ui.InputCode_CursorLeave then
        self.isPressed = false
        self.clip:gotoFrameByLabel("up")
    elseif code == ui.InputCode_CursorUp and self.isPressed then
        self.isPressed = false -- Another finger may rest on the button, and lift later.
        playSound("catch")
        self.onClick()
    end
end

Dialog = class()

local LEVEL = 60

-- `texts` has a text or a language key for each label to fill, and `actions` a function for each button.
function Dialog:construct(name, texts, actions)
    local movie
    self.reference, movie = showMovie(name, LEVEL)
    movie:setCheckInput(true)
    for label, text in pairs(texts) do
        movie:setTextByLabel(label, text)
    end
    self.buttons = {}
    for button, action in pairs(actions) do
        table.insert(self.buttons, Button(movie, button, action))
    end
end

function Dialog:close()
    for _, button in ipairs(self.buttons) do
        ui.InputProxy.instance():delCursorHandler(button.this)
    end
    self.reference:delete()
end
