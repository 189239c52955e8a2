-- Loads the game's data behind the loading screen, and unloads it at the end.

Loading = class()

local FONTS = { "Body", "Heading" }
local MOVIES = { "main_menu", "duel_hud", "duel_result", "orb1", "orb2", "orb3", "bolt" }
local ASSETS = { "assets/island", "assets/warden" }
local TOP_LEVEL = 100

local function need(isLoaded, name)
    if not isLoaded then
        fatalError("The sample can't load " .. name)
    end
end

function Loading:construct(onLoaded)
    self.assets = {}
    -- Fonts come before the movies that use them.
    for _, font in ipairs(FONTS) do
        need(font3.DatamngFontProvider.instance():loadFontDataFromFile(font), font)
    end
    swf.FlashManager.instance():loadFlash("loading")
    self.reference, self.movie = showMovie("loading", TOP_LEVEL)
    self.movie:subMoviePlay("wheel", 0, -1, true, nil)
    gm.loadingScreenBegin(self.movie)

    self.thread = startThread(function()
        local clock = gm_time.Timer.instance()
        local earliestEnd = clock:getTime() + Rules.shortestLoading
        self:loadAll()
        Wait(function() return clock:getTime() >= earliestEnd end)
        gm.loadingScreenEnd()
        onLoaded()
        self:fadeAway()
    end)
end

-- The loading screen has a thread of its own, so it moves on however long a file takes.
function Loading:loadAll()
    local movies = swf.FlashManager.instance()
    for _, name in ipairs(MOVIES) do
        movies:loadFlash(name)
        need(movies:isLoaded(name), name)
        Wait()
    end
    for _, name in ipairs(ASSETS) do
        need(asset.AssetManager.instance():load(name), name)
        table.insert(self.assets, name)
        Wait()
    end
end

function Loading:fadeAway()
    self.movie:play(1, -1, false)
    Wait(function() return not self.movie:isPlaying() end)
    self.reference:setHidden(true)
end

function Loading:close()
    self.thread:stop()
    if gm.isLoadingOn() then
        gm.loadingScreenEnd()
    end
    self.reference:delete()
    swf.FlashManager.instance():unloadAll()
    for _, name in ipairs(self.assets) do
        asset.AssetManager.instance():unload(name)
    end
    for _, font in ipairs(FONTS) do
        font3.DatamngFontProvider.instance():unloadFontData(font)
    end
end
