-- A table for a script's own globals. What it lacks is read from `parent`, by default the real globals.
function createScriptEnv(parent)
    return setmetatable({}, { __index = parent or _G })
end

local environments = {}

-- Runs a file of the script folder in an environment of its own, and gives that; the same one on every call until
-- the script is unloaded. nil when the file cannot be read or compiled.
function loadNamedScript(name)
    if not environments[name] then
        local chunk = lua.loadModule(name)
        if not chunk then
            return nil
        end
        environments[name] = createScriptEnv()
        setfenv(chunk, environments[name])(name)
    end
    return environments[name]
end

-- Forgets the script's environment, so that the next load runs the file again. Gives whether it was loaded.
function unloadNamedScript(name)
    local wasLoaded = environments[name] ~= nil
    environments[name] = nil
    return wasLoaded
end
