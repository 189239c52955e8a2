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

-- A new r3dRECT that Lua owns.
function Rect(x1, y1, x2, y2)
    local rect = r3dRECT:new_local()
    if rect then
        rect.x1, rect.y1, rect.x2, rect.y2 = x1, y1, x2, y2
    end
    return rect
end
