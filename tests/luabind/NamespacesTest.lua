-- A binding file that drops out of the list of steps, or a namespace that loses its lookup, still compiles and links.

local function resolve(path)
    local value = _G
    for name in path:gmatch("[^.]+") do
        value = value and value[name]
    end
    return value
end

local function expectAll(kind, paths)
    for path in paths:gmatch("%S+") do
        test.equal(type(resolve(path)), kind, path)
    end
end

test.case("every step of the registration has left its names", function()
    expectAll("table", [[
        asset.AssetManager cam.GameCamera ap.Manager ap.trail.TrailTest ap.IPhysics ap.ITouch ap.hit.IHit
        ap.drawing.ComplexDrawing ap.trail.ZTrail ap.sound.Sound net.Manager net.proto.Service net.http.FileLoader
        net.chat.Service gm_time.Timer input.GameInput gm.ProcessInput target.Target vfx.Billboard vfx.Particle
        gameSocial.Social utils.String dbg.CheatInput gm.Application monetizationHelper.Manager
        propertyStorage.StorageManager gm.MusicController sound2.SoundEngine analytics.Manager cache.CacheDriverHolder
        notify.GameNotify avatar.GameAvatarRenderer gfx.tex.CommonTexture ovs.APPLICATION ovss.ConfigHelper StringBuffer
        fs.System r3dRECT sbf2.LOADER_CLASS math.Matrix43 gprj.CONFIG_PARAMS swf.FlashManager ui.InputProxy gmd.Manager
        model.Manager gprj.LANGUAGE_IO font3.FontLibrary rpc.RpcDescr part.ext.Manager social.Facebook
        vectorfont.VectorFontProvider]])
    expectAll("function", [[
        gm.getViewportWidth gm.loadingScreenBegin terminate.restartScripts asLengthString timer.getMilliseconds str.findW]])
end)

test.case("the namespaces answer their constants", function()
    expectAll("number", [[
        OVS_MAX_PATH ovs.MSG_REPORT asset.SCENE_ID_CHAR model.Event_OnAdd model.events.Filter_Equal
        swf.MovieEvent_AnimationStarted sbf2.SBF_RC_FAIL utils.PLATFORM_TIZEN ui.InputCode_Accept ap.PP_SHOOT
        fs.FS_SEEK_SET gm.MAIN_RESOLUTION_WIDTH social.FEMALE playerstorage.FACEBOOK]])
end)

test.case("every overridable class makes a native object with a field for each method", function()
    local classes = {
        ["gmp.HDL_TIMER"] = "OnTimer",
        ["ui.InputHandler"] = "processInput",
        ["ui.DevicesListener"] = "onRealDeviceChange",
        ["ui.input.DevicesListener"] = "onRealDeviceChange",
        ["swf.MovieControllerListener"] = "handleEvent",
        ["swf.ThreadSafeMovieControllerListener"] = "threadSafeHandleEvent",
        ["model.FindHandler"] = "foundNode",
        ["model.Observer"] = "onEvent",
        ["model.MultiObserver"] = "onEvent populate",
        ["model.events.Handler"] = "handleEvent",
    }
    for path, methods in pairs(classes) do
        for method in methods:gmatch("%S+") do
            local Derived = class(resolve(path))
            Derived[method] = function() end
            local object = Derived()
            test.equal(type(object.this["_luawrap_" .. method .. "Messenger"]), "userdata", path .. "." .. method)
        end
    end
end)
