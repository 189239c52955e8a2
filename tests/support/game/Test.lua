-- The start-up script of a script test. The test's own script declares cases:
--
--     test.case("the game's time runs", function()
--         local before = gm_time.Timer.instance():getTime()
--         test.waitUntil(function() return gm_time.Timer.instance():getTime() > before end, "time to pass")
--     end)
--
-- The cases run one after the other, from the first frame on, each as a coroutine that may wait for frames. Then the
-- game ends. A restart of the Lua state begins them anew. The working folder is the run's root folder.
test = { parameters = {} }

-- A failed assertion is a Lua error, which the game's crash hook would answer by ending the process.
debug.sethook()

local WAIT_LIMIT_MILLISECONDS = 120 * 1000

local cases = {}
local shots = {}

local function say(...)
    io.stderr:write(table.concat({ ... }), "\n")
end

local function show(value)
    if type(value) == "string" then
        return string.format("%q", value)
    elseif type(value) ~= "table" then
        return tostring(value)
    end
    local items = {}
    for key, item in pairs(value) do
        items[#items + 1] = tostring(key) .. " = " .. (type(item) == "table" and "{...}" or show(item))
    end
    return "{ " .. table.concat(items, ", ") .. " }"
end

-- Blames the line that called the assertion.
local function check(holds, actual, expectation, what)
    if not holds then
        error((what and tostring(what) .. ": " or "") .. "expected " .. expectation .. ", got " .. show(actual), 3)
    end
end

local function same(left, right)
    if left == right or type(left) ~= "table" or type(right) ~= "table" then
        return left == right
    end
    for key, value in pairs(left) do
        if not same(value, right[key]) then
            return false
        end
    end
    for key in pairs(right) do
        if left[key] == nil then
            return false
        end
    end
    return true
end

function test.case(name, body)
    cases[#cases + 1] = { name = name, body = body }
end

-- The assertions end the case when they fail. Their last argument, which may be left out, says what was checked.

-- Tables are compared by their contents.
function test.equal(actual, expected, what)
    check(same(actual, expected), actual, show(expected), what)
end

function test.near(actual, expected, tolerance, what)
    local holds = type(actual) == "number" and math.abs(actual - expected) <= (tolerance or 1e-4)
    check(holds, actual, "about " .. expected, what)
end

-- Anything but nil and false holds. Gives the value back.
function test.isTrue(value, what)
    check(value, value, "a true value", what)
    return value
end

function test.isNil(value, what)
    check(value == nil, value, "nil", what)
end

function test.contains(text, part, what)
    check(type(text) == "string" and text:find(part, 1, true), text, "a text with " .. show(part), what)
end

-- Gives the seconds of the last of the frames.
function test.waitFrames(count)
    local elapsed
    for _ = 1, count or 1 do
        elapsed = coroutine.yield()
    end
    return elapsed
end

-- Asks `condition` once a frame, and gives its first true answer.
function test.waitUntil(condition, what)
    local deadline = timer.getMilliseconds() + WAIT_LIMIT_MILLISECONDS
    local answer = condition()
    while not answer do
        check(timer.getMilliseconds() < deadline, "a time-out", what or "the condition to hold")
        coroutine.yield()
        answer = condition()
    end
    return answer
end

-- Nil for a missing file.
function test.readFile(path)
    local file = io.open(path, "rb")
    if not file then
        return nil
    end
    local text = file:read("*a")
    file:close()
    return text
end

-- All that the game has printed and logged so far.
function test.log()
    return test.readFile("output.txt")
end

-- Without this, a Lua error anywhere, in a callback too, fails the test.
function test.expectLuaErrors()
    say("LUA ERRORS ARE EXPECTED")
end

-- Waits for a "shot" line of the event file. The test does so by itself before it ends.
function test.waitForShot(name)
    test.waitUntil(function()
        return test.readFile(name)
    end, "the screenshot " .. name)
end

function test.expectShot(name)
    shots[#shots + 1] = name
end

-- Lua can't yield across pcall, so each case is a coroutine of its own whose waits are passed on.
local function runCase(case)
    local thread = coroutine.create(case.body)
    local succeeded, problem = coroutine.resume(thread)
    while coroutine.status(thread) == "suspended" do
        succeeded, problem = coroutine.resume(thread, coroutine.yield())
    end
    if succeeded then
        say("[  OK  ] ", case.name)
    else
        say("[FAILED] ", case.name, "\n", debug.traceback(thread, tostring(problem)))
    end
    return succeeded
end

local function runCases()
    local allPassed = #cases > 0
    for _, case in ipairs(cases) do
        allPassed = runCase(case) and allPassed
    end
    for _, name in ipairs(shots) do
        allPassed = runCase({ name = name, body = function() test.waitForShot(name) end }) and allPassed
    end
    say(allPassed and "ALL CASES PASSED" or "SOME CASES FAILED, OR THERE ARE NONE")
    terminate.terminate()
end

local loaded, problem = xpcall(function()
    assert(loadAndImport("test/Settings.lua") and loadAndImport("test/Cases.lua"), "the script does not compile")
end, debug.traceback)

if loaded then
    startThread(runCases)
else
    say("[FAILED] ", tostring(problem))
    terminate.terminate()
end
