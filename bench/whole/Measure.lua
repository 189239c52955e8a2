-- A start-up script that reports the first frame, and then the processor time of a frame and the peak of memory.
-- With -lua.testmenu=duel it runs the sample's duel, in which the rival casts and is hit twice a second.
local SECONDS = 3

local function stir(duel)
    while true do
        duel:castBolt(0)
        duel:onOrbThrown(1)
        duel.stage:showHit(2)
        Wait(0.5)
    end
end

local isReady = testMenuName ~= "duel"
if not isReady then
    loadAndImport("startup.lua")
    function Game:showMenu()
        self:startDuel()
        startThread(stir, self.duel)
        isReady = true
    end
end

startThread(function()
    Wait()
    print("FIRST FRAME")
    Wait(function() return isReady end)
    Wait(2)

    local frames, seconds, start = 0, 0, os.clock()
    while seconds < SECONDS do
        frames, seconds = frames + 1, seconds + coroutine.yield()
    end
    local status = io.open("/proc/self/status"):read("*a")
    print(string.format("MEASURED %f %s", (os.clock() - start) / frames, status:match("VmHWM:%s*(%d+)")))
    terminate.terminate()
end)
