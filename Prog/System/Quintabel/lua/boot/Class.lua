-- The scripts' class system.
--
--     Animal = class()
--     function Animal:construct(name) self.name = name end
--
--     Dog = class(Animal)
--     function Dog:construct(name) Animal.construct(self, name) end
--
--     local rex = Dog("Rex")

local function instantiate(cls, ...)
    local instance = setmetatable({}, cls)
    local construct = instance.construct
    if construct then
        construct(instance, ...)
    end
    return instance
end

-- Makes a class that inherits every member of `base`, if there is one. Calling the class makes an instance and runs
-- the nearest `construct`, which calls its base's itself.
function class(base)
    local cls = {}
    cls.__index = cls
    return setmetatable(cls, { __index = base, __call = instantiate })
end
