-- The numbers of a duel, kept in the data model under "duel": score, player_health and rival_health.
-- The best score outlasts the program, in the properties.

Tally = class()

local BEST_SCORE = "sample_best_score"
local properties = propertyStorage.StorageManager.instance()
local bestScore

local Watcher = class(model.Observer)

function Watcher:construct(onEvent)
    model.Observer.construct(self)
    self.notify = onEvent
end

function Watcher:onEvent()
    self.notify()
end

function Tally:construct()
    self.group = model.GroupNode.create("duel"):asBase()
    model.Manager.instance():getRoot():addSub(self.group)
    self.nodes, self.watchers = {}, {}
    for name, value in pairs({ score = 0, player_health = Rules.fullHealth, rival_health = Rules.fullHealth }) do
        self.nodes[name] = model.IntNode.create(name)
        self.nodes[name]:set(value)
        self.group:addSub(self.nodes[name])
    end
end

function Tally:get(name)
    return self.nodes[name]:get()
end

-- No number goes below 0.
function Tally:add(name, amount)
    self.nodes[name]:set(math.max(self:get(name) + amount, 0))
end

-- Calls `show(value)` now and after every change.
function Tally:watch(name, show)
    local watcher = Watcher(function() show(self:get(name)) end)
    self.watchers[watcher] = self.nodes[name]:asBase()
    self.watchers[watcher]:addObserver(watcher.this)
    watcher.notify()
end

-- The engine logs a property that is missing, as this one is before the first duel, so we ask only once.
function Tally.bestScore()
    bestScore = bestScore or tonumber(properties:getProperty(BEST_SCORE) or "") or 0
    return bestScore
end

-- Tells whether the score is a new best.
function Tally:saveIfBest()
    local isBest = self:get("score") > Tally.bestScore()
    if isBest then
        bestScore = self:get("score")
        properties:setProperty(BEST_SCORE, bestScore)
    end
    return isBest
end

function Tally:close()
    for watcher, node in pairs(self.watchers) do
        node:remObserver(watcher.this)
    end
    model.Manager.instance():getRoot():delSub(self.group)
end
