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

-- Gives a messenger, by its name, for each of `names` that the instance has as a method. The instance keeps them alive.
local function makeMessengers(instance, names)
    local kept, byName = rawget(instance, "messengers") or {}, {}
    rawset(instance, "messengers", kept)
    for _, name in ipairs(names) do
        local messenger = instance[name] and lua.wrap.Messenger:new_local()
        if messenger then
            messenger:setHandler(makeHandler(instance, name))
            kept[#kept + 1], byName[name] = messenger, messenger
        end
    end
    return byName
end

local function connect(source, names, messengers)
    if source then
        for _, name in ipairs(names) do
            source["_luawrap_" .. name .. "Messenger"] = messengers[name]
        end
    end
end

-- Connects those of `names` that the instance has as methods at this moment to the native object `source`.
function EventsHandler:construct(source, names)
    connect(source, names, makeMessengers(self, names))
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
        -- Finalisers run newest first, possibly frames apart. Were the native object the older, it would outlive its
        -- messengers and report its methods as missing meanwhile.
        local messengers = makeMessengers(self, methods)
        rawset(self, "this", native:new_local(argument))
        connect(self.this, methods, messengers)
    end
    for _, method in ipairs(forwarded) do
        cls[method] = function(self, ...)
            return native[method](self.this, ...)
        end
    end
    namespace[name] = cls
end
