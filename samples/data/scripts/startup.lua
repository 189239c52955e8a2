-- The sample game: a practice duel. This runs once all modules have started, and again after each restart of the Lua
-- state. docs/sample.md is a guide to the files.

print("Velmora's sample game has started.")

for _, name in ipairs({ "Common", "Rules", "Loading", "Stage", "Dialog", "Tally", "Hud", "Orbs", "Bolts",
                        "PracticeRival", "Login", "RemoteRival", "Duel", "Game" }) do
    if not loadAndImport("sample/" .. name .. ".lua") then
        fatalError("The sample can't run without its script " .. name)
    end
end

local game = Game()

-- The engine calls this before it ends, and before a restart.
function shutdown()
    game:close()
    print(string.format("Leaving after %.1f seconds of game time.", gm_time.Timer.instance():getTime()))
end
