local function join(...)
    local texts = { ... }
    for index = 1, select("#", ...) do
        texts[index] = tostring(texts[index])
    end
    return table.concat(texts, "\t")
end

-- Logs with the place that called the function which called this one, so it must not be reached by a tail call.
local function log(level, channel, text)
    local caller = debug.getinfo(3, "Sl")
    ovsLogFileLine(caller and caller.short_src, caller and caller.currentline, level, channel, text)
end

local function defineLogFunctions()
    function ovsLog(level, channel, ...)
        log(level, channel, join(...))
    end

    function logMessage(level, ...)
        log(level, "lua", join(...))
    end

    function sublogMessage(library, level, ...)
        log(level, "lua." .. tostring(library), join(...))
    end

    local function printerAt(level)
        return function(...)
            log(level, "lua", join(...))
        end
    end

    print = printerAt(ovs.MSG_REPORT)
    printFatal = printerAt(ovs.MSG_FATAL)
    printCritical = printerAt(ovs.MSG_CRITICAL)
    printError = printerAt(ovs.MSG_ERROR)
    printWarning = printerAt(ovs.MSG_WARNING)
    printReport = printerAt(ovs.MSG_REPORT)
    printInfo = printerAt(ovs.MSG_INFO)
    printDebug = printerAt(ovs.MSG_DEBUG)

    -- Logs the text at level Fatal and raises it as an error.
    function fatalError(...)
        local text = join(...)
        log(ovs.MSG_FATAL, "lua", text)
        error(text, 2)
    end
end

-- While started, logs the size of the Lua heap every `period` seconds.
local MemoryTracer = class(Ticker)

function MemoryTracer:construct()
    self.period = 5
    self.waited = 0
end

function MemoryTracer:OnTimer(elapsed)
    self.waited = self.waited + elapsed
    if self.waited >= self.period then
        self.waited = 0
        sublogMessage("memory", ovs.MSG_REPORT, string.format("Lua heap: %d KB", collectgarbage("count")))
    end
end

-- The collector knows nothing of the native memory behind handles, and a script that allocates little would
-- otherwise keep its garbage for a long time.
local GarbageTicker = class(Ticker)

function GarbageTicker:OnTimer()
    collectgarbage("step")
end

-- Called by the game once all bindings are registered, before the start-up script.
function main()
    defineLogFunctions()
    initThreadManager()
    memoryTracer = memoryTracer or MemoryTracer()
    garbageTicker = garbageTicker or GarbageTicker():start()
end
