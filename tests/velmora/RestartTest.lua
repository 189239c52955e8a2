function shutdown()
    print("shutdown of the first state")
end

local isRestarted = test.log():find("shutdown of the first state")

local firstFrame = Ticker():start()
function firstFrame:OnTimer(elapsed)
    self.elapsed = elapsed
    self:stop()
end

test.case("a restart replaces the Lua state, runs the start-up script again and keeps the game's time", function()
    if not isRestarted then
        leftOver = true
        test.waitFrames(3)
        gm.loadingScreenBegin(nil)
        terminate.restartScripts()
        test.waitFrames(1)
        error("the state has survived the frame")
    end
    test.isNil(leftOver)
    test.equal(gm.isLoadingOn(), false)
    test.equal(firstFrame.elapsed, 0, "the new scripts' share of the old ones' last frame")
    test.isTrue(gm_time.Timer.instance():getTime() > 0)
    test.equal(select(2, test.log():gsub("Lua heap size set: 20971520", "")), 2)
end)
