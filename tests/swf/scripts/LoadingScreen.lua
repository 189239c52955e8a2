local DOTS = 120

vectorfont.VectorFontProvider.instance():loadFontData("Sans", "sans.ttf", 90, 72, 72):setWordSpacePt(20)

local function countingClass(base, handler)
    local Counter = class(base)
    function Counter:construct()
        base.construct(self)
        self.ends = 0
    end
    Counter[handler] = function(self, _, event)
        if event == swf.MovieEvent_AnimationStopped then
            self.ends = self.ends + 1
        end
    end
    return Counter
end

local ThreadSafeCounter = countingClass(swf.ThreadSafeMovieControllerListener, "threadSafeHandleEvent")
local PlainCounter = countingClass(swf.MovieControllerListener, "handleEvent")

-- Holds up the UI thread, as a script that loads does, until the render thread has played all the dots.
local function workUntilPlayed(movie, work)
    local deadline = timer.getMilliseconds() + 120 * 1000
    local round = 0
    repeat
        round = round + 1
        work(round)
        test.isTrue(timer.getMilliseconds() < deadline, "the loading screen plays")
    until not movie:subMovieIsPlaying("dot" .. DOTS - 1)
end

local function playDots(movie, listener)
    movie:subMoviePlayChildren("/", 0, 1, false, listener.this)
    movie:subMoviePlay("pulse", 0, 1, true, nil)
end

test.case("events wait for the end of the loading screen, and none is lost", function()
    local loading, other = swf.FlashRef:new_local("loading"), swf.FlashRef:new_local("loading")
    local movie = loading:getFlashInstance()
    local threadSafe, plain = ThreadSafeCounter(), PlainCounter()
    gm.loadingScreenBegin(movie)
    test.isTrue(gm.isLoadingOn())

    playDots(movie, threadSafe)
    workUntilPlayed(movie, function(round)
        gm.lockFlash()
        movie:setTextByLabel("status", "Loading " .. round)
        gm.unlockFlash()
        -- More glyphs than the font's texture holds.
        other:getFlashInstance():setTextByLabel("status", "abcdefghijklmnopqrstuvwxyz" .. round)
    end)

    playDots(movie, plain)
    workUntilPlayed(movie, function(round)
        movie:setTextByLabel("status", "Unlocked " .. round)
        movie:setPosition(0.5, 0.5)
    end)
    test.waitFrames(2)
    test.equal({ threadSafe.ends, plain.ends }, { 0, 0 })

    gm.lockFlash()
    gm.loadingScreenEnd()
    test.waitFrames(2)
    test.equal({ threadSafe.ends, plain.ends }, { DOTS, DOTS })
end)

-- A finger rests on the loading screen's button throughout.
local Button = class(ui.InputHandler)

function Button:construct(movie, onInput)
    ui.InputHandler.construct(self)
    self.onInput = onInput
    ui.InputProxy.getAdapter(self.this):addFlashInstanceCharacterHandler(movie, "cancel")
    ui.InputProxy.instance():addCursorHandler(self.this)
end

function Button:processInput(code)
    self.onInput(code)
end

test.case("a finger stays on its button however the loading screen is drawn meanwhile", function()
    local loading = swf.FlashRef:new_local("loading")
    local movie = loading:getFlashInstance()
    local heard = {}
    local button = Button(movie, function(code) table.insert(heard, code) end)
    gm.loadingScreenBegin(movie)
    local start = timer.getMilliseconds()
    test.waitUntil(function() return timer.getMilliseconds() > start + 1000 end)
    gm.loadingScreenEnd()
    test.equal(heard, { ui.InputCode_CursorEnter })
    ui.InputProxy.instance():delCursorHandler(button.this)
end)

test.case("what a button plays as it ends the loading screen is seen from its start", function()
    test.waitFrames(1)
    local loading = swf.FlashRef:new_local("loading")
    local movie = loading:getFlashInstance()
    local button = Button(movie, function()
        if gm.isLoadingOn() then
            gm.loadingScreenEnd()
            movie:subMoviePlay("pulse", 0, 1, false, nil)
        end
    end)
    gm.loadingScreenBegin(movie)
    local start = timer.getMilliseconds()
    repeat until timer.getMilliseconds() > start + 500
    test.waitUntil(function() return not gm.isLoadingOn() end)
    test.equal(movie:getMovieFrame("pulse"), 0)
    ui.InputProxy.instance():delCursorHandler(button.this)
end)

test.case("the shown movie and its listeners may go at any time", function()
    local survivor = PlainCounter()
    gm.loadingScreenBegin(nil)
    for round = 1, 6 do
        local loading = swf.FlashRef:new("loading")
        local movie = loading:getFlashInstance()
        gm.loadingScreenChange(movie)
        playDots(movie, round % 2 == 0 and survivor or ThreadSafeCounter())
        workUntilPlayed(movie, function() collectgarbage() end)
        loading:delete()
    end
    gm.loadingScreenEnd()
    test.waitFrames(2)
    test.equal(survivor.ends, 0)
end)

test.case("a listener may show the loading screen, wait for it and end it", function()
    local loading = swf.FlashRef:new_local("loading")
    local movie = loading:getFlashInstance()
    local Loader = class(swf.MovieControllerListener)
    local hasLoaded = false
    function Loader:handleEvent(_, event)
        if event == swf.MovieEvent_AnimationStopped then
            gm.loadingScreenBegin(movie)
            movie:subMoviePlayChildren("/", 0, 1, false, nil)
            workUntilPlayed(movie, function() end)
            gm.loadingScreenEnd()
            hasLoaded = true
        end
    end
    local loader = Loader()
    movie:subMoviePlay("dot0", 0, 1, false, loader.this)
    test.waitUntil(function() return hasLoaded and loader end)
end)
