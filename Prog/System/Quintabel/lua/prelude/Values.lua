-- A boolean that several parties can share, and that a thread can `Wait` for.
Flag = class()

function Flag:construct(isSet)
    self.value = isSet and true or false
end

function Flag:set()
    self.value = true
end

function Flag:clear()
    self.value = false
end

function Flag:isSet()
    return self.value
end

-- Seconds that run down. Taken from one float, frames would be rounded, so that a day would last an hour too long.
Countdown = class()

function Countdown:construct(seconds)
    self.remaining = seconds
    self.carry = 0
end

-- Gives whether the time is over.
function Countdown:pass(elapsed)
    self.carry = self.carry + elapsed
    local before = self.remaining
    self.remaining = before - self.carry
    self.carry = self.carry - (before - self.remaining)
    return self.remaining <= 0
end

-- A new r3dRECT that Lua owns.
function Rect(x1, y1, x2, y2)
    local rect = r3dRECT:new_local()
    if rect then
        rect.x1, rect.y1, rect.x2, rect.y2 = x1, y1, x2, y2
    end
    return rect
end
