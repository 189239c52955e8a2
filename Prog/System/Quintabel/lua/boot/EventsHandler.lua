-- The base of the classes through which scripts override native methods.
EventsHandler = class()

local weakValues = { __mode = "v" }

-- The registry holds a messenger's handler, so a strong reference from here would keep the instance alive for ever.
local function makeHandler(instance, name)
    local target = setmetatable({ instance, instance[name] }, weakValues)
    return function(...)
        local self = target[1]
        -- A method that has been replaced since may be gone; its successor then takes over.
        local method = self and (target[2] or self[name])
        if method then
            return method(self, ...)
        end
    end
end

-- Connects those of `names` that the instance has as methods at this moment to the native object `source`.
function EventsHandler:construct(source, names)
    local messengers = rawget(self, "messengers") or {}
    rawset(self, "messengers", messengers)
    if not source then
        return
    end
    for _, name in ipairs(names) do
        local messenger = self[name] and lua.wrap.Messenger:new_local() or nil
        if messenger then
            messenger:setHandler(makeHandler(self, name))
            messengers[#messengers + 1] = messenger
        end
        source["_luawrap_" .. name .. "Messenger"] = messenger
    end
end

-- Defines the class `path` over the native class of the same name in the namespace `luawrap` beside it.
function EventsHandler.defineOverridable(path, methods, forwarded)
    local namespace = _G
    for step in path:gmatch("([^.]+)%.") do
        namespace = namespace[step]
    end
    local name = path:match("[^.]+$")
    local native = namespace.luawrap[name]

    local cls = class(EventsHandler)
    function cls:construct(argument)
        rawset(self, "this", native:new_local(argument))
        EventsHandler.construct(self, self.this, methods)
    end
    for _, method in ipairs(forwarded) do
        cls[method] = function(self, ...)
            return native[method](self.this, ...)
        end
    end
    namespace[name] = cls
end
