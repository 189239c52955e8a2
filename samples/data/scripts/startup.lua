-- The sample game. It runs once all modules have started, and again after each restart of the Lua state.

print("Velmora's sample game has started.")

-- The game calls this before it ends, and before a restart.
function shutdown()
    print(string.format("Leaving after %.1f seconds of game time.", gm_time.Timer.instance():getTime()))
end
