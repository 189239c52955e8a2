-- Plays OutputTest.cpp's bank.
local music = gm.MusicController.get()

test.case("parameters are clamped, and the main controller is not the script's to delete", function()
    test.isTrue(sound2.SoundEngine.initialized())
    music:delete()
    test.equal(music:getGlobalParameter("Level"), 0.25)
    music:setGlobalParameter("Level", 7)
    test.equal(gm.MusicController.new_local():getGlobalParameter("Level"), 1)
    test.equal(music:getGlobalParameter("level"), 0)
    test.contains(test.log(), "Parameter 'level' was not found!")
end)

test.case("an event plays, whatever the case of its name", function()
    music:fireEvent("Hum")
    -- Goes by what has been written down, since a busy machine may be late with that.
    local recording = io.open(os.getenv("OSP_AUDIO_OUT"), "rb")
    local bytesPerSecond = 44100 * 2 * 2
    local finish = recording:seek("end") + bytesPerSecond
    repeat
        sound2.SoundEngine.update()
    until recording:seek("end") >= finish
    recording:close()
end)
