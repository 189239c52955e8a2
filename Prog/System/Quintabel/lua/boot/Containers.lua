-- A set that does not keep its members alive.
WeakSet = class()

function WeakSet:construct()
    self.members = setmetatable({}, { __mode = "k" })
end

function WeakSet:add(member)
    self.members[member] = true
end

function WeakSet:remove(member)
    self.members[member] = nil
end

function WeakSet:contains(member)
    return self.members[member] == true
end

-- for member in set:each() do ... end, in no particular order.
function WeakSet:each()
    return next, self.members
end

-- Keeps released objects for reuse. `create` is a class or a function that makes a new one.
Pool = class()

function Pool:construct(create)
    self.create = create
    self.free = {}
end

-- A released object if there is one, otherwise `create(...)`.
function Pool:acquire(...)
    return table.remove(self.free) or self.create(...)
end

function Pool:release(object)
    self.free[#self.free + 1] = object
end
