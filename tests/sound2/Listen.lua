-- Plays OutputTest.cpp's bank, with silences between the sounds.
local music = gm.MusicController.get()

-- Keeps the engine going by itself, so that slow frames on a busy machine don't starve it.
local function listen(seconds)
    local deadline = timer.getMilliseconds() + seconds * 1000
    while timer.getMilliseconds() < deadline do
        sound2.SoundEngine.update()
    end
end

test.case("parameters are clamped, and the main controller is not the script's to delete", function()
    test.isTrue(sound2.SoundEngine.initialized())
    music:delete()
    test.equal(music:getGlobalParameter("Level"), 0.25)
    music:setGlobalParameter("Level", 7)
    test.equal(gm.MusicController.new_local():getGlobalParameter("Level"), 1)
    test.equal(music:getGlobalParameter("level"), 0)
    test.contains(test.log(), "Parameter 'level' was not found!")
end)

test.case("events play", function()
    for _, step in ipairs({
        { "Counted", 2.3 },
        { "shifted", 1.1 },
        { "held", 0.6 },
        { "pause", 0.8 },
        { "resume", 2.2 },
        { "fade", 2 },
    }) do
        music:fireEvent(step[1])
        listen(step[2])
    end
end)
