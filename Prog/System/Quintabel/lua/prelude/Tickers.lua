-- Something that runs once a frame. Derive from it, define `OnTimer(elapsed)`, and call `start`.
-- Tickers run in the order of their start, and a started one is never collected.
Ticker = class()

-- A game may have a global `Ticker` of its own.
local Ticker = Ticker

local TIMER_PRIORITY = 999

-- A stopped ticker leaves `false` behind, so that stopping and starting are safe in the middle of a pass.
local started = {}
local placeOf = {}
local timer

-- What is left of each WaitTicker's wait. Here it is safe from a derived class with members of its own.
local countdownOf = setmetatable({}, { __mode = "k" })

local function closeGaps()
    local count = 0
    for index = 1, #started do
        local ticker = started[index]
        started[index] = nil
        if ticker then
            count = count + 1
            started[count] = ticker
            placeOf[ticker] = count
        end
    end
end

-- The one kernel timer that drives all tickers.
Ticker.Timer = class(gmp.HDL_TIMER)

function Ticker.Timer:construct()
    gmp.HDL_TIMER.construct(self, TIMER_PRIORITY)
end

local current, currentElapsed

-- The last error of each ticker that has had one.
local lastReports = setmetatable({}, { __mode = "k" })

local function tickCurrent()
    current:OnTimer(currentElapsed)
end

-- Tickers that start during the pass first run in the next frame. An error in one does not hold up the others, and is
-- logged once however often it comes again.
function Ticker.Timer:OnTimer(elapsed)
    closeGaps()
    for index = 1, #started do
        local ticker = started[index]
        current, currentElapsed = ticker, elapsed
        if ticker then
            local succeeded, report = xpcall(tickCurrent, debug.traceback)
            if not succeeded and report ~= lastReports[ticker] then
                lastReports[ticker] = report
                logMessage(ovs.MSG_FATAL, report)
            end
        end
    end
    current = nil
end

function Ticker:construct()
end

function Ticker:OnTimer(elapsed)
end

function Ticker:start()
    timer = timer or Ticker.Timer()
    if not placeOf[self] then
        started[#started + 1] = self
        placeOf[self] = #started
        countdownOf[self] = nil
    end
    return self
end

function Ticker:stop()
    if placeOf[self] then
        started[placeOf[self]] = false
        placeOf[self] = nil
    end
end

function Ticker:isStarted()
    return placeOf[self] ~= nil
end

-- Seconds that run down. Taken from one float, frames would be rounded, so that a day would last an hour too long.
local Countdown = class()
Ticker.Countdown = Countdown

function Countdown:construct(seconds)
    self.remaining = seconds
    self.carry = 0
end

-- Gives whether the time is over.
function Countdown:pass(elapsed)
    self.carry = self.carry + elapsed
    local before = self.remaining
    self.remaining = before - self.carry
    self.carry = self.carry - (before - self.remaining)
    return self.remaining <= 0
end

-- Calls `callback` when `seconds` have passed since its start, and stops. It can be started again.
WaitTicker = class(Ticker)

function WaitTicker:construct(seconds, callback)
    self.seconds = seconds
    self.callback = callback
end

function WaitTicker:OnTimer(elapsed)
    countdownOf[self] = countdownOf[self] or Countdown(self.seconds)
    if countdownOf[self]:pass(elapsed) then
        self:stop()
        if self.callback then
            self.callback()
        end
    end
end
