-- A ticker whose method `run` is a coroutine, resumed once a frame until it returns or fails.
-- Inside it, `coroutine.yield()` waits for the next frame and gives that frame's elapsed seconds.
ThreadTicker = class(Ticker)

function ThreadTicker:run()
end

function ThreadTicker:OnTimer(elapsed)
    self.thread = self.thread or coroutine.create(function()
        self:run()
    end)
    if not threading.resume(self.thread, elapsed) then
        self.thread = nil
        self:stop()
    end
end

-- A thread whose body is `body(...)`.
SimpleThread = class(ThreadTicker)

function SimpleThread:construct(body, ...)
    self.body = body
    self.arguments = { count = select("#", ...), ... }
end

function SimpleThread:run()
    self.body(unpack(self.arguments, 1, self.arguments.count))
end

-- Not left in `Ticker`, where every ticker of a game would inherit it.
local Countdown = Ticker.Countdown
Ticker.Countdown = nil

-- Inside a thread: waits for a number of seconds, for a Flag to be set or for a function to answer true; without
-- an argument, for the next frame.
function Wait(condition)
    if type(condition) == "function" then
        while not condition() do
            coroutine.yield()
        end
    elseif type(condition) == "table" then
        while not condition:isSet() do
            coroutine.yield()
        end
    elseif condition then
        local countdown = Countdown(condition)
        repeat until countdown:pass(coroutine.yield() or 0)
    else
        coroutine.yield()
    end
end

local threads = WeakSet()

-- Stops every thread that `startThread` has started.
function initThreadManager()
    for thread in threads:each() do
        thread:stop()
    end
    threads = WeakSet()
end

-- Runs `body(...)` as a thread, from the tickers' next pass on. Gives its SimpleThread.
function startThread(body, ...)
    local thread = SimpleThread(body, ...)
    threads:add(thread)
    return thread:start()
end
