-- The way through the screens: loading, the menu, a duel, its result. The back key leads to the menu, and out of it.

Game = class(ui.InputHandler)

function Game:construct()
    ui.InputHandler.construct(self)
    self.loading = Loading(function() self:open() end)
end

function Game:open()
    Rules.tuneActionPoints()
    self.stage = Stage()
    ui.InputProxy.instance():addHandler(self.this)
    self:showMenu()
end

function Game:processInput(code)
    if code == ui.InputCode_Reject and self.duel then
        self:showMenu()
    elseif code == ui.InputCode_Reject then
        terminate.terminate()
    end
end

function Game:showMenu()
    self:closeScreens()
    self.stage:useCamera("menu")
    self.stage:animate("idle")
    print(string.format("The menu is open. The best score is %d.", Tally.bestScore()))
    self.dialog = Dialog("main_menu", { best_value = Tally.bestScore() }, {
        button_play = function() self:startDuel() end,
        button_quit = function() terminate.terminate() end,
    })
end

function Game:startDuel()
    self:closeScreens()
    self.duel = Duel(self.stage, function(outcome, isBestScore) self:showResult(outcome, isBestScore) end)
end

function Game:showResult(outcome, isBestScore)
    self.dialog = Dialog("duel_result", { outcome = outcome, record = isBestScore and "record" or "" }, {
        button_again = function() self:startDuel() end,
        button_menu = function() self:showMenu() end,
    })
end

function Game:closeScreens()
    if self.dialog then
        self.dialog:close()
    end
    if self.duel then
        self.duel:close()
    end
    self.dialog, self.duel = nil, nil
end

function Game:close()
    self:closeScreens()
    if self.stage then
        ui.InputProxy.instance():delHandler(self.this)
        self.stage:close()
    end
    self.loading:close()
end
