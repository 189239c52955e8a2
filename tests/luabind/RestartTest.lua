-- The settings outlive the Lua state, so they count the runs.
local settings = ovss.ConfigHelper
local RESTARTS = 50

test.case("every restart gives a whole, fresh state", function()
    local run = settings.getOptionIntValue("Run") + 1
    settings.writeIntOption("Run", run)
    test.isNil(leftOver)
    test.equal({ chat.ChangeStatus_Status_Fighting, chat.ChangeStatus:new_local():status() }, { 2, 1 })
    test.equal(type(luax.Table({}):asLuaTable()), "table")

    if run < RESTARTS then
        -- The kernel must not call this timer once its heap is gone.
        leftOver = gmp.luawrap.HDL_TIMER:new(1)
        terminate.restartScripts()
        terminate.restartScripts()
        test.waitFrames(1)
        error("the state was not restarted")
    end
    test.waitFrames(3)
    test.isNil(test.log():find("no overload"))
end)
