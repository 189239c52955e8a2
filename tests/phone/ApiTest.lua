local function textOf(translator)
    return utils.utf16Toutf8(translator:getText())
end

test.case("the application's idle counter nests, and the viewport is the screen", function()
    local app = gm.Application.instance()
    app:ClearIdle()
    app:SetIdle()
    app:SetIdle()
    app:ClearIdle()
    test.isTrue(gprj.AppBase:IsIdle())
    app:ClearIdle()
    test.equal(app:IsIdle(), false)
    test.equal({ gm.getViewportWidth(), gm.getViewportHeight(), gm.MAIN_RESOLUTION_WIDTH }, { 640, 360, 2048 })
end)

test.case("a translator fills its placeholders, and its text outlives it", function()
    local translator = gprj.DefaultStringTranslator.new()
    translator:appendRaw("%1% of %2%, ")
    translator:appendLoc("title")
    translator:appendWide(utils.utf8Toutf16(" ±%3%"))
    test.equal(translator:setFloatArg(1.5, 1), 1.5)
    translator:setLocArg("no such key", 3)
    test.isNil(translator:getText())
    test.equal(translator:setBoolArg(true, 2), true)
    for _, index in ipairs({ 0, 17, -5 }) do
        translator:setRawArg("outside", index)
    end
    test.equal(textOf(translator), "1.500000 of 1, Velmora ±no such key")

    translator:reset()
    translator:appendLoc("victory")
    translator:appendRaw(", %1%!")
    translator:setWideArg(utils.utf8Toutf16("Ян"), 1)
    local text = translator:getText()
    translator:delete()
    test.equal(utils.utf16Toutf8(text), "Victory, Ян!")
end)

test.case("scripts select the language and load further tables", function()
    local languages = gprj.LANGUAGE_IO
    test.equal(languages.getSelectedLangName(), "English")
    ovss.ConfigHelper.writeStringOption("DefaultLanguage", "German")
    test.isTrue(languages.exists() and languages.SelectLanguage())
    test.equal(languages.getSelectedLangName(), "German")
    test.isNil(languages.LoadTbl("missing.tbl"))
    local texts = languages.LoadTbl("common.tbl")
    test.equal({ languages.UnloadTbl(texts), languages.UnloadTbl(texts) }, { true, false })
end)

test.case("properties are written, overwritten and removed", function()
    local storage = propertyStorage.StorageManager.instance()
    test.isNil(storage:getProperty("name"))
    test.contains(test.log(), "Error getting property with namename")
    for _, value in ipairs({ "first", "Волшебник\n=[x]" }) do
        storage:setProperty("name", value)
        test.equal(storage:getProperty("name"), value)
    end
    storage:setProperty("name", nil)
    test.isNil(storage:getProperty("name"))
    storage:setProperty("name", nil)
    test.contains(test.log(), "Error deleting property with namename")
    storage:setProperty("name", "")
    test.isNil(storage:getProperty("name"))
    test.contains(test.log(), "Property name is empty")
    storage:setProperty("", "value")
    test.contains(test.log(), "Bad value for property with name")
end)

test.case("the conversions take 255 units, and wide results share one buffer", function()
    test.equal(#utils.utf16Toutf8(utils.utf8Toutf16(("x"):rep(255))), 255)
    test.isNil(utils.utf8Toutf16(("x"):rep(256)))
    test.isNil(utils.utf8Toutf16("\255"))
    test.isNil(utils.utf16Toutf8(utils.utf8Toutf16(("я"):rep(128))))
    local first = utils.utf8Toutf16("first")
    utils.utf8Toutf16("second")
    test.equal(utils.utf16Toutf8(first), "second")
    test.equal(utils.getPlatform(), utils.PLATFORM_TIZEN)
    test.isNil(utils.stringUtils.strC(utils.stringUtils.cstring.new_local()))
end)

test.case("a file's content is the script's to destroy", function()
    local file = io.open("data/zero.bin", "wb")
    file:write("a\0b")
    file:close()
    local content = utils.getFileContent("/zero.bin")
    test.equal({ content:asString(), content:length() }, { "a", 3 })
    content:destroy()
    utils.String.destroy(content)
    test.isNil(content:length())
    test.isNil(utils.getFileContent("/missing"))
end)

test.case("reports and analytics are logged, but not their keys", function()
    utils.mat.init("7", "secret")
    utils.adtrack.initAndReport("secret")
    utils.adtrack.initAndReport()
    local manager = analytics.Manager.instance()
    analyticsHelper.init("secret")
    analyticsHelper.term()
    manager:logEvent("start")
    manager:logEventWithParams("buy", luax.Table({ true, ("x"):rep(100), {} }))
    for _, line in ipairs({
        "init  mobile app tracker with id 7 and key ***",
        "initAndReport with key ***",
        "initAndReport with key <NULL>",
        "LogEvent : start",
        "LogEvent : buy Params :  Param 1.000000 Value True Param 2.000000 Value " .. ("x"):rep(63) ..
            " Param 3.000000 Value Invalid Object type",
    }) do
        test.contains(test.log(), line)
    end
    test.isNil(test.log():find("secret"))
end)

local heard

local function recorder(name)
    return luax.Object(function(...)
        heard[#heard + 1] = { name, ... }
    end)
end

local function expectInTheNextFrame(requests, expected)
    heard = {}
    requests()
    test.equal(heard, {})
    test.waitFrames(1)
    test.equal(heard, expected)
end

test.case("without a social network sign-ins fail and posts succeed", function()
    local facebook = social.Facebook.instance()
    net.Manager.instance():getLuaEventHandler():registerListener("onLoginCallback", recorder("centre"))
    expectInTheNextFrame(function()
        facebook:setDisconnectCallback(recorder("disconnect"))
        facebook:login("app", true, recorder("login"))
        facebook:loadFriends(recorder("friends"))
        facebook:postMessage(false, "me", "title", nil, nil, nil, nil, nil, luax.Table({}), recorder("posted"))
        test.equal(gameSocial.Social.instance():loginGameCenter(), false)
    end, { { "disconnect" }, { "posted", true }, { "centre", false, "", "" } })
    test.equal(facebook:isLoggedIn(), false)
    test.contains(test.log(), "loadFriends() failed: not logged in")
end)

test.case("without a store nothing is described or sold", function()
    local handler = net.Manager.instance():getLuaEventHandler()
    handler:registerListener("onProductFailedCallback", recorder("no products"))
    handler:registerListener("onPurchaseCallback", recorder("purchase"))
    test.isTrue(monetizationHelper.Manager.init() and monetizationHelper.Manager.init())
    local shop = monetizationHelper.Manager.instance()
    expectInTheNextFrame(function()
        test.equal(shop:getProductsInfo(luax.Table({})), false)
        test.isTrue(shop:getProductsInfo(luax.Table({ "gems" })))
        shop:purchaseProductMarket(luax.Object("gems"), luax.Object(""))
    end, { { "no products" }, { "purchase", "gems", false, "" } })
    monetizationHelper.Manager.term()
    test.isNil(monetizationHelper.Manager.instance())
end)
