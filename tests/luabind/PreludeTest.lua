test.expectLuaErrors()

test.case("kernel timers run by priority until their instance is collected", function()
    local calls = {}
    local Named = class(gmp.HDL_TIMER)
    function Named:construct(name, priority)
        self.name = name
        gmp.HDL_TIMER.construct(self, priority)
    end
    function Named:OnTimer(elapsed)
        calls[#calls + 1] = type(elapsed) == "number" and self.name
    end

    local timers = { Named("late", 20), Named("early", 10) }
    test.waitFrames(1)
    timers[1] = false
    collectgarbage()
    test.waitFrames(1)
    test.equal(calls, { "early", "late", "early" })
end)

test.case("a timer may destroy itself, and one without OnTimer is reported", function()
    local count = 0
    local Once = class(gmp.HDL_TIMER)
    function Once:OnTimer()
        count = count + 1
        tolua_dropLocalPtr(self.this)
        self.this:delete()
    end
    local timers = { Once(1), gmp.HDL_TIMER(2) }
    test.waitFrames(3)
    test.equal(count, 1)
    test.contains(test.log(), "no overload in lua for method gmp::HDL_TIMER::OnTimer declared 'pure' in .lvc file!")
    timers = nil
    collectgarbage()
end)

test.case("tickers may start and stop each other in a pass", function()
    local calls = {}
    local function ticker(name, action)
        local made = Ticker()
        function made:OnTimer()
            calls[#calls + 1] = name
            action(self)
        end
        return made
    end
    local skipped, late = ticker("skipped", Ticker.stop), ticker("late", Ticker.stop)
    ticker("first", function(self)
        self:stop()
        skipped:stop()
        late:start()
    end):start()
    skipped:start()
    ticker("last", Ticker.stop):start():start()
    collectgarbage()
    test.waitFrames(4)
    test.equal(calls, { "first", "last", "late" })
end)

test.case("a wait takes its full time from each start", function()
    local rings, bell = 0, nil
    bell = WaitTicker(1, function()
        rings = rings + 1
        bell:start()
    end):start()
    bell:OnTimer(1)
    bell:OnTimer(0.6)
    test.equal(rings, 1)
    bell:stop()
    bell:start():OnTimer(0.6)
    test.equal(rings, 1)
    bell:start():OnTimer(0.6)
    test.equal(rings, 2)
    bell:stop()
end)

test.case("a wait of days loses none of its frames", function()
    local days, hasRung = 2 ^ 20, false
    local bell = WaitTicker(days, function() hasRung = true end):start()
    for _ = 1, 64 do
        bell:OnTimer(1 / 64)
    end
    bell:OnTimer(days - 2)
    test.isTrue(not hasRung)
    bell:OnTimer(1)
    test.isTrue(hasRung)
end)

test.case("threads wait for time, flags and conditions", function()
    local flag, steps, waited = Flag(), {}, 0
    local stopwatch = Ticker():start()
    function stopwatch:OnTimer(elapsed)
        waited = waited + elapsed
    end
    local thread = startThread(function(...)
        steps[1] = select("#", ...)
        Wait(0.05)
        steps[2] = waited >= 0.05
        Wait(flag)
        steps[3] = flag:isSet()
        Wait(function() return steps[4] end)
        steps[5] = true
    end, nil, nil)
    test.waitUntil(function() return steps[2] ~= nil end)
    WaitTicker(0.02, function() flag:set() end):start()
    test.waitUntil(function() return steps[3] ~= nil end)
    test.waitFrames(2)
    test.equal(steps, { 2, true, true })
    steps[4] = true
    test.waitUntil(function() return not thread:isStarted() end)
    test.isTrue(steps[5])
    stopwatch:stop()
end)

test.case("waits bear globals, fields and methods of the game's own", function()
    local Base, Bell, rings = Ticker, class(WaitTicker), 0
    Countdown, Ticker = 10, nil
    Wait(0.001)
    function Bell:start() return Base.start(self) end
    function Bell:stop() Base.stop(self) end
    function Bell:countdown() end
    local bell = Bell(1, function() rings = rings + 1 end)
    test.equal(bell.Countdown, nil)
    for round = 1, 2 do
        bell:start():OnTimer(0.6)
        bell:stop()
        bell:start():OnTimer(0.6)
        test.equal(rings, round - 1)
        bell:start():OnTimer(0.6)
        test.equal(rings, round)
    end
    Countdown, Ticker = nil, Base
end)

test.case("named scripts have their own globals", function()
    local script = loadNamedScript("named.lua")
    test.equal({ script.loads, script.seesGlobals, loads }, { 1, true })
    test.isTrue(loadNamedScript("named.lua") == script)
    test.equal({ unloadNamedScript("named.lua"), unloadNamedScript("named.lua") }, { true, false })
    test.isTrue(loadNamedScript("named.lua") ~= script)
    test.isNil(loadNamedScript("absent.lua"))
end)

test.case("pools reuse, and weak sets forget", function()
    local pool, set = Pool(Flag), WeakSet()
    local kept = pool:acquire(true)
    pool:release(kept)
    test.isTrue(pool:acquire() == kept and pool:acquire() ~= kept)
    set:add(kept)
    set:add({})
    collectgarbage()
    for member in set:each() do
        test.isTrue(member == kept and set:contains(kept))
    end
end)
