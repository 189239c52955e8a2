-- Coroutines whose errors are reported rather than lost.
threading = {}

local function finishResume(thread, succeeded, ...)
    if succeeded then
        return coroutine.status(thread) ~= "dead", ...
    end
    local report = debug.traceback(thread, tostring((...)))
    if logMessage then
        logMessage(0, report)
    else
        print(report)
    end
    return false
end

-- Runs the coroutine up to its next yield. Gives whether it has more to do, then what it yielded or returned.
-- One that has ended, or is running, is left alone.
function threading.resume(thread, ...)
    local status = coroutine.status(thread)
    if status ~= "suspended" then
        return status ~= "dead"
    end
    return finishResume(thread, coroutine.resume(thread, ...))
end
