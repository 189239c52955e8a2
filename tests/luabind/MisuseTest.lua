-- Finds every native function of the live state and calls it with missing, nil, foreign and dead arguments. Nothing
-- may crash or raise an error. New namespaces are covered without a change here.

local function setOf(words)
    local set = {}
    for word in words:gmatch("%S+") do
        set[word] = true
    end
    return set
end

local END_THE_PROGRAM = setOf "Exit terminate restartScripts crashCpp"

local LUAS_OWN = setOf [[
    coroutine debug io os package string table assert collectgarbage dofile error gcinfo getfenv getmetatable ipairs load
    loadfile loadstring module newproxy next pairs pcall rawequal rawget rawset require select setfenv setmetatable
    tonumber tostring type unpack xpcall math.abs math.acos math.asin math.atan math.atan2 math.ceil math.cos math.cosh
    math.deg math.exp math.floor math.fmod math.frexp math.ldexp math.log math.log10 math.max math.min math.mod math.modf
    math.pow math.rad math.random math.randomseed math.sin math.sinh math.sqrt math.tan math.tanh]]

local ARGUMENT_COUNTS = { 0, 1, 2, 3, 10 }

local function collectFunctions(owner, prefix, seen, found)
    seen[owner] = true
    for name, value in pairs(owner) do
        local path = prefix .. tostring(name)
        if LUAS_OWN[path] or seen[value] then
            -- Not ours, or reached already.
        elseif type(value) == "table" then
            collectFunctions(value, path .. ".", seen, found)
        elseif type(value) == "function" and debug.getinfo(value, "S").what == "C" and not END_THE_PROGRAM[name] then
            found[#found + 1] = { path = path, name = name, owner = owner, call = value }
        end
    end
    local metatable = getmetatable(owner)
    if metatable and not seen[metatable] then
        collectFunctions(metatable, prefix .. "(metatable).", seen, found)
    end
    return found
end

-- The latest handle that any call has returned, for each class table.
local samples = { [ovs.APPLICATION] = ovs.App, [gprj.APPLICATION_BASE] = gprj.AppBase }

-- `value` is junk for every position after self.
local function callWith(entry, hasSelf, self, value)
    local arguments = { self }
    for index = hasSelf and 2 or 1, 11 do
        arguments[index] = value
    end
    for _, count in ipairs(ARGUMENT_COUNTS) do
        local succeeded, result = pcall(entry.call, unpack(arguments, 1, count + (hasSelf and 1 or 0)))
        test.isTrue(succeeded or nil, entry.path .. ": " .. tostring(not succeeded and result))
        if type(result) == "userdata" and getmetatable(result) and not isVoidPtrNull(result) then
            if entry.name == "new" then
                entry.owner.delete(result)
            else
                samples[getmetatable(result)] = result
            end
        end
    end
end

local function deadHandleOf(class)
    local handle = rawget(class, "new") and rawget(class, "delete") and class.new()
    if handle then
        class.delete(handle)
    end
    return handle
end

local function liveHandleOf(class)
    local make = rawget(class, "instance") or rawget(class, "new_local")
    return make and make() or samples[class]
end

local function misuse(entry)
    local foreign = entry.owner == math.RandGen and r3dRECT:new_local() or math.RandGen:new_local()
    local dead = deadHandleOf(entry.owner) or deadHandleOf(math.Vector2)
    local junk = { foreign, dead, deadHandleOf(math.Vector3), {}, entry.owner, nullptr, newproxy(), true }
    for index = 1, #junk + 1 do
        callWith(entry, false, nil, junk[index])
        local live = liveHandleOf(entry.owner)
        if live then
            callWith(entry, true, live, junk[index])
        end
    end
    callWith(entry, true, dead, foreign)
end

test.case("no bound function minds being misused", function()
    local functions = collectFunctions(_G, "", {}, {})
    table.sort(functions, function(a, b) return a.path < b.path end)
    test.isTrue(#functions > 2000, "the walk finds the API")

    -- The second round has the handles that the first one has gathered.
    for _ = 1, 2 do
        for _, entry in ipairs(functions) do
            misuse(entry)
        end
    end
    samples = nil
    collectgarbage()
    test.waitFrames(2)
end)
