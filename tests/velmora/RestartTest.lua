function shutdown()
    print("shutdown of the first state")
end

local isRestarted = test.log():find("shutdown of the first state")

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
    test.isTrue(gm_time.Timer.instance():getTime() > 0)
    test.equal(select(2, test.log():gsub("Lua heap size set: 20971520", "")), 2)
end)
