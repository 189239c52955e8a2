local STARTED, STOPPED, INTERRUPTED =
    swf.MovieEvent_AnimationStarted, swf.MovieEvent_AnimationStopped, swf.MovieEvent_AnimationInterrupted

local Listener = class(swf.MovieControllerListener)

function Listener:construct(action)
    swf.MovieControllerListener.construct(self)
    self.events = {}
    self.action = action
end

function Listener:handleEvent(controller, event)
    table.insert(self.events, event)
    if self.action then
        self.action(controller, event)
    end
end

local function waitForEnd(listener)
    test.waitUntil(function() return listener.events[#listener.events] == STOPPED end, "the end of the play")
end

test.case("fonts are loaded by name", function()
    local bitmapFonts = font3.DatamngFontProvider.instance()
    test.isTrue(font3.FontLibrary.instance())
    test.equal(bitmapFonts:loadFontDataFromFile("Bitmap"), true)
    test.equal(bitmapFonts:loadFontDataFromFile("None"), false)

    local vectorFonts = vectorfont.VectorFontProvider.instance()
    local data = vectorFonts:loadFontData("Sans", "sans.ttf", 20, 72, 72)
    test.equal({ data.wordSpacePt, data.letterSpacePt, data.lineSpacePt }, { 0, 0, 0 })
    data:setNativeResolutionWidth(1024):setNativeResolutionHeight(768):setLetterSpacePt(3):setLineSpacePt(2).wordSpacePt = 7
    test.equal({ data.wordSpacePt, data.letterSpacePt, data.lineSpacePt }, { 7, 3, 2 })
    vectorFonts:unloadFontData("Sans")
    test.isNil(data.lineSpacePt)
end)

test.case("movies are loaded over several frames", function()
    local manager = swf.FlashManager.instance()
    manager:addLoadRequest("menu")
    test.isNil(manager:getDataByName("menu"))
    test.waitUntil(function() return not manager:hasMoreRequests() end)
    test.isTrue(manager:isLoaded("menu") and manager:getDataByName("menu"))

    local missing = swf.FlashRef:new_local("missing")
    test.isNil(missing:getFlashInstance())
    test.equal({ missing:level(), missing:playSpeed(), missing:isHidden() }, { 50, 1, false })
    missing:setLevel(-1)
    test.equal(missing:level(), 2 ^ 32)
end)

test.case("ranges play forwards and backwards, and listeners hear of it", function()
    test.equal({ STARTED, STOPPED, INTERRUPTED }, { 0, 1, 2 })
    local menu = swf.FlashRef:new_local("menu")
    local slider = menu:getFlashInstance():getMovieController("/slider")
    local first, second = Listener(), Listener()

    slider:play(0, -1, false, first.this)
    test.isTrue(slider:isPlayedBy(first.this))
    waitForEnd(first)
    test.equal(slider:currentFrame(), 9)

    slider:play(0, 5, true, first.this)
    slider:playLabels("far", "near", false, second.this)
    test.equal(slider:playingDirection(), -1)
    waitForEnd(second)
    test.equal(slider:getFrameName(slider:currentFrame()), "near")

    slider:play(0, 5, true, second.this)
    second:breakListenerLink()
    slider:stop()
    test.equal(first.events, { STARTED, STOPPED, STARTED, INTERRUPTED })
    test.equal(second.events, { STARTED, STOPPED, STARTED })
    test.equal(slider:getMovieSize().x, 40)
    test.isNil(slider:getFrameName(10))
end)

test.case("a movie describes itself", function()
    local menu = swf.FlashRef:new_local("menu")
    local movie = menu:getFlashInstance()
    local slider = movie:getMovieControllerByIdx(1)
    test.equal({ movie:getMovieControllerCount(), slider:path() }, { 3, "/slider" })
    test.equal({ movie:getMovieControllerByIdx(3), movie:getMovieControllerByIdx(-1) }, {})
    test.equal({ movie:numFrames(), movie:getFrameByLabel("start"), movie:getFrameByLabel("far") }, { 1, 0, -1 })
    test.equal({ movie:subMovieGetFrameByLabel("slider", "far"), movie:subMovieGetFrameByLabel("none", "far") }, { 8, -1 })
    test.equal({ movie:getOriginalMovieWidth(), movie:getOriginalMovieHeight() }, { 640, 360 })
    test.equal({ movie:getOriginalMovieWidthUCS(), movie:getOriginalMovieHeightUCS() }, { 1, 1 })

    movie:debugPrintMovieControllers()
    movie:debugPrintLabelControllers()
    slider:debugPrintFrameLabels()
    for _, line in ipairs({
        "debug print movie controllers, flash: 'menu'", "    debug sub-movie: '/icon'",
        "debug print label controllers, flash: 'menu'", "    debug label: 'cyrillic'",
        "debug print frame labels for movie controller: '/slider' [0, 9]", "    debug frame label: 'far' [8]",
    }) do
        test.contains(test.log(), line)
    end

    slider:setTextureOverride(gfx.tex.CommonTexture.instance():getBlackTexture())
    test.isTrue(slider:getTextureOverride())
    slider:setTextureOverride(nil)
    test.isNil(slider:getTextureOverride())
end)

test.case("a range can be played on from the present frame", function()
    local menu = swf.FlashRef:new_local("menu")
    local movie = menu:getFlashInstance()
    local slider = movie:getMovieController("slider")
    slider:gotoFrame(5)
    movie:subMovieContinuePlayChildren("/", 0, 9, true, nil)
    test.equal({ slider:currentFrame(), slider:isCycled() }, { 5, true })

    slider:gotoFrame(5)
    local listener = Listener()
    slider:continuePlayLabels("near", "far", false, listener.this)
    test.equal(slider:currentFrame(), 5)
    waitForEnd(listener)
    test.equal(slider:getFrameName(slider:currentFrame()), "far")
end)

test.case("labels take Latin, translated and wide texts", function()
    local menu = swf.FlashRef:new_local("menu")
    local movie = menu:getFlashInstance()
    local latin, cyrillic = movie:getLabelController("latin"), movie:getLabelController("cyrillic")
    cyrillic:setText("greeting")
    test.equal(cyrillic:getText(), "greeting")
    local greeting = cyrillic:getTextW()
    cyrillic:setText("something else altogether")
    test.equal(str.getLengthWLua(greeting), 11)

    latin:setTextW(greeting)
    test.isTrue(str.compareW(latin:getTextW(), greeting))
    test.equal(movie:getTextByLabel("latin"), "")
    test.equal(movie:setTranslatedTextByLabel("none", greeting), false)
    test.contains(test.log(), "(FlashInstance::setTranslatedTextByLabel: Item label not found: none (proto: menu)")

    local font = latin:getFont()
    latin:setFont("Bitmap")
    test.isTrue(isVoidPtrNull(font))
end)

test.case("iterators go round, and end with their instance", function()
    local menu = swf.FlashRef:new("menu")
    local iterator = swf.MovieControllersIterator:new_local(menu:getFlashInstance())
    local labels = swf.LabelControllersIterator:new_local(menu:getFlashInstance())
    test.isNil(iterator:object())
    local paths = {}
    for _ = 1, 5 do
        table.insert(paths, iterator:next() and iterator:object():path())
    end
    test.equal(paths, { "", "/slider", "/icon", false, "" })
    test.isTrue(labels:next() and labels:valid())

    local label = labels:object()
    menu:delete()
    test.equal({ iterator:next(), labels:valid() }, { false, false })
    test.isNil(label:getText())
end)

test.case("a listener may destroy its own movie in any event", function()
    for _, fatalEvent in ipairs({ STARTED, STOPPED, INTERRUPTED }) do
        local menu = swf.FlashRef:new("menu")
        local movie = menu:getFlashInstance()
        local slider = movie:getMovieController("slider")
        local listener = Listener(function(_, event)
            if event == fatalEvent then
                menu:delete()
            end
        end)
        swf.FlashManager.instance():unloadAll()
        movie:subMoviePlayChildren("/", 0, 3, false, listener.this)
        if fatalEvent == INTERRUPTED then
            menu:delete()
        end
        test.waitUntil(function() return isVoidPtrNull(movie) end)
        test.isNil(slider:currentFrame())
    end
end)

test.case("a movie and its listener may be left to the collector, or to the end of the state", function()
    for _ = 1, 2 do
        collectgarbage()
        swf.FlashRef:new_local("menu"):getFlashInstance():subMoviePlay("slider", 0, 9, true, Listener().this)
        test.waitFrames(1)
    end
    keptListener = Listener()
    swf.FlashRef:new("menu"):getFlashInstance():subMoviePlay("slider", 0, 9, true, keptListener.this)
end)
