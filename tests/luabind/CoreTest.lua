test.case("constants are answered, not stored", function()
    test.equal({ ovs.MSG_REPORT, ovs.MSG_LOG_MAX, OVS_MAX_PATH, fs.FS_SEEK_SET, fs.FS_ERROR_GENERAL }, { 4, 7, 260, 1, 28 })
    test.equal({ rawget(ovs, "MSG_REPORT"), rawget(_G, "OVS_MAX_PATH"), ovs.MSG_OTHER, ovs[7] }, {})
    OVS_MAX_PATH, ovs.mine = 1, 5
    test.equal({ OVS_MAX_PATH, rawget(ovs, "mine") }, { 1, 5 })
    local frequency = timer.getTicksFrequency
    timer.getTicksFrequency = nil
    test.equal(timer.getTicksFrequency, frequency)
    test.equal({ platform, configuration, type(crt), type(sbf2) }, { "tizen", "master", "table", "table" })
end)

test.case("the application and its command line", function()
    local app = ovs.App
    ovs.App = nil
    test.isNil(ovs.App)
    ovs.App = app
    test.equal(ovs.App:GetMsgTitle(), "ORVEL Studio")

    local line = app:getCommandLine()
    test.equal({ line:FindArg("-DEV"), line:FindArg(""), line:FindArg(nil) }, { true, false, false })
    test.equal({ line:GetArg(-1), line:GetArg(line:GetNArg()), line:FindNextArg("absent") }, {})
    test.equal(line:FindNextArg("-dev"), "two words")
    test.isTrue(gprj.CONFIG_PARAMS.instance():IsDevMode())
    test.equal({ gprj.CONFIG_PARAMS.instance():EnumFolder("absent", 0), gprj.pLoaderAddress }, {})
end)

test.case("texts are logged literally, and only at levels 0 to 4", function()
    wioLog(ovs.MSG_ERROR, "100%s %n")
    print("printed", nil, 2)
    sublogMessage("lib", ovs.MSG_WARNING, "from a library")
    ovsLogFileLine(nil, 0, ovs.MSG_ERROR, nil, nil)
    for _, level in ipairs({ -1, 5, 6 }) do
        wioLog(level, "dropped")
        logMessage(level, "dropped")
    end
    for _, text in ipairs({ "OVS> 100%s %n", "lua> printed\tnil\t2", "lua.lib> from a library", "<none>> <NULL>" }) do
        test.contains(test.log(), text)
    end
    test.isNil(test.log():find("dropped"))
end)

test.case("a setting keeps its type", function()
    local config, option = ovss.ConfigHelper, ovss.OptionHelper
    config.writeStringOption("Name", ("x"):rep(300))
    config.writeIntOption("Count", 2.9)
    config:writeFloatOption("Ratio", 0.5)
    config.writeIntOption("Name", 1)
    test.equal({ #config.getOptionStringValue("NAME"), #OvssLuaHelper.readString("Name") }, { 300, 255 })
    test.equal({ config.getOptionIntValue("Count"), config.getOptionFloatValue("Ratio") }, { 2, 0.5 })
    test.equal({ config.getOptionIntValue("Name"), config.getOptionFloatValue("Absent") }, { -1, -1 })
    test.equal({ config.getOption("Absent"), config.getOptionStringValue("Count"), OvssLuaHelper.readString("Count") }, {})

    local made = ovssCreateKeyString(nil, "Made", 10)
    ovssWriteString(nil, "Made", "text")
    test.equal({ option.isString(made), option.isInt(made), option.getStringValue(made) }, { true, false, "text" })
    test.equal({ option.isString(nil), option.getIntValue(nil) }, { false, -1 })
    test.equal(toVoidPtr(_ovssFindOption(nil, "made", 0)), toVoidPtr(made))
end)

test.case("clock conversions", function()
    test.equal({ timer.getTicksFrequency(), timer:ticksToMilliseconds(2500), timer.millisecondsToTicks(3) }, { 1e6, 2, 3000 })
    test.equal({ timer.ticksToMicroseconds(-1), timer.millisecondsToTicks(-1) }, { 2 ^ 64, 4294967295000 })
end)

test.case("the game's time stands still until every SetIdle is cleared", function()
    local app, clock = gprj.AppBase, gm_time.Timer.instance()
    app:ClearIdle()
    app:SetIdle()
    app:SetIdle()
    app:ClearIdle()
    local frozen = clock:getTime()
    test.waitFrames(3)
    test.equal({ app:IsIdle(), clock:getTime() }, { true, frozen })
    app:ClearIdle()
    test.waitUntil(function() return clock:getTime() > frozen end, "time to pass")
end)
