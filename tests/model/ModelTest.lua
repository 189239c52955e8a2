local root = model.Manager.instance():getRoot()
local bus = model.Manager.instance():getDispatcher()
local events = model.events

local function add(parent, kind, name)
    local node = kind.create(name)
    test.isTrue(parent:addSub(node), name)
    return node
end

-- An instance of an overridable class whose one method is `body`.
local function implement(Base, method, body)
    local Derived = class(Base)
    Derived[method] = function(_, ...) return body(...) end
    return Derived()
end

local function listen(event, body, filter)
    local handler = implement(events.Handler, "handleEvent", body)
    bus:registerHandler(event, handler.this)
    events.HandlerSetter.asSetter(handler.this):addFilter(filter)
    return handler
end

local function raise(event, setter, value)
    bus:beginEvent(event)
    if setter then
        bus[setter](bus, "p", value)
    end
    bus:endEvent()
end

test.case("a script builds, reads and observes a tree", function()
    local hero = add(root, model.GroupNode, "hero"):asBase()
    local heard = {}
    local observer = implement(model.Observer, "onEvent", function(node, code)
        heard[#heard + 1] = model.NodeSupp.getPath(node) .. " " .. code
    end)
    hero:addObserver(observer.this)

    local mana = add(hero, model.IntNode, "mana")
    mana:set(7.9)
    mana:set(7)
    add(hero, model.CharNode, nil):set("Velmora")
    test.equal(model.IntNode.asMe(model.NodeSupp.findAny(root, "*/mana")):get(), 7)
    test.equal(model.CharNode.asMe(hero:getSub(1)):get(), "Velmora")
    test.isNil(model.FloatNode.asMe(hero:lookup("mana")))
    test.isNil(hero:getSub(-1))
    test.equal(mana:getInstanceRtti(), model.IntNode.rttiType())

    model.BaseNode.destroy(mana)
    test.isNil(mana:get(), "a deleted node's value")
    test.equal(heard, { ".hero.mana 3", ".hero.mana 4", ".hero.[1] 3", ".hero.[1] 4", ".hero.mana 5" })
end)

test.case("a search goes on past the nodes that its handler deletes, until it is told to finish", function()
    local pile = add(root, model.GroupNode, "pile"):asBase()
    for index = 1, 4 do
        add(add(pile, model.GroupNode, "box" .. index):asBase(), model.BoolNode, "coin")
    end
    local finder = implement(model.FindHandler, "foundNode", function(coin)
        pile:delSub(coin:getParent())
        return pile:getSubsCount() == 1 and model.FoundNodeCommand_Finish or nil
    end)
    model.NodeSupp.find(root, "pile.*.coin", finder.this)
    test.equal(pile:getSubsCount(), 1)
    test.equal(pile:getSub(0):getName(), "box4")
end)

test.case("handlers run newest first, and parameters keep their values", function()
    local heard = {}
    local function note(who)
        return function(event) heard[#heard + 1] = who .. model.IntNode.asMe(event:lookup("p")):get() end
    end
    local first, second = listen("hit", note("first ")), listen("hit", note("second "))
    raise("hit", "eventIntData", 3)
    bus:unregisterHandler("hit", second.this)
    bus:unregisterHandler("another", first.this)
    raise("hit")
    raise("unregistered", "eventIntData", 1)
    test.equal(heard, { "second 3", "first 3", "first 3" })
    test.isNil(model.NodeSupp.findAny(root, "events.unregistered"))
end)

test.case("a handler that fires its own event leaves the others their values", function()
    local heard = {}
    local last = listen("echo", function(event)
        heard[#heard + 1] = model.IntNode.asMe(event:lookup("p")):get()
        heard[#heard + 1] = model.CharNode.asMe(event:lookup("who")):get()
    end)
    local again = true
    local first = listen("echo", function()
        if again then
            again = false
            bus:beginEvent("echo")
            bus:eventFloatData("p", 0.5)
            bus:beginEvent("echo")
            bus:eventIntData("p", 2)
            bus:eventCharData("who", "inner")
            bus:endEvent()
        end
    end)
    bus:beginEvent("echo")
    bus:eventCharData("who", "outer")
    bus:eventIntData("p", 1)
    bus:endEvent()
    test.equal(heard, { 2, "inner", 1, "outer" })
    bus:unregisterHandler("echo", first.this)
    bus:unregisterHandler("echo", last.this)
end)

test.case("an observer that fires another event doesn't end the one that is being made", function()
    local heard = 0
    local inner, outer = listen("inner", function() end), listen("outer", function() heard = heard + 1 end)
    raise("outer", "eventIntData", 1)
    local observer = implement(model.Observer, "onEvent", function() raise("inner") end)
    model.NodeSupp.findAny(root, "events.outer.p"):addObserver(observer.this)
    raise("outer", "eventIntData", 2)
    test.equal(heard, 2)
    bus:unregisterHandler("inner", inner.this)
    bus:unregisterHandler("outer", outer.this)
end)

test.case("a parameter may change its kind", function()
    local heard = {}
    local handler = listen("mixed", function(event)
        local value = event:lookup("p")
        local node = model.FloatNode.asMe(value) or model.CharNode.asMe(value) or model.IntNode.asMe(value)
        heard[#heard + 1] = node:get()
    end)
    raise("mixed", "eventIntData", 1)
    raise("mixed", "eventFloatData", 1.5)
    raise("mixed", "eventCharData", "two")
    test.equal(heard, { 1, 1.5, "two" })
    bus:unregisterHandler("mixed", handler.this)
end)

test.case("filters compare a parameter of their own kind", function()
    local equal, atMost, atLeast = events.Filter_Equal, events.Filter_LOEqual, events.Filter_GOEqual
    for index, case in ipairs({
        -- filter, its value and mode, setter, passing values, failing values
        { "IntFilter", 5, atMost, "eventIntData", { 5, -3 }, { 6 } },
        { "IntFilter", 5, equal, "eventIntData", { 5 }, { 4, 6 } },
        { "IntFilter", 5, atMost, "eventFloatData", {}, { 5 } },
        { "FloatFilter", 1.5, atMost, "eventFloatData", { 1, 0 / 0 }, { 2 } },
        { "FloatFilter", 1.5, -9, "eventFloatData", { 2 }, { 1, 0 / 0 } },
        { "BoolFilter", true, atLeast, "eventBoolData", { true }, { false } },
        { "CharFilter", "abc", atMost, "eventCharData", { "", "ab", "abb", "abc" }, { "abcd", "b", "\200" } },
    }) do
        local runs = 0
        local filter = events[case[1]].create("p", case[2], case[3])
        local handler = listen("filtered" .. index, function() runs = runs + 1 end, filter)
        for expected, values in pairs({ [1] = case[5], [0] = case[6] }) do
            for _, value in ipairs(values) do
                runs = 0
                raise("filtered" .. index, case[4], value)
                test.equal(runs, expected, "case " .. index .. " with " .. tostring(value))
            end
        end
        bus:unregisterHandler("filtered" .. index, handler.this)
    end
end)

test.case("a filter stays with the handler that took it, and ends with it", function()
    local filter = events.IntFilter.create("p", 1, events.Filter_Equal)
    local runs = 0
    local owner = listen("owned", function() runs = runs + 10 end, filter)
    local other = listen("owned", function() runs = runs + 1 end, filter)
    events.HandlerSetter.asSetter(other.this):delFilter(filter)
    raise("owned", "eventIntData", 2)
    test.equal(runs, 1)
    filter:setMode(events.Filter_GOEqual)
    raise("owned", "eventIntData", 2)
    test.equal(runs, 12)
    test.equal(filter:getKey(), "p")

    owner = nil
    collectgarbage()
    collectgarbage()
    test.isNil(filter:getKey())
end)

test.case("a handler may delete its event, the bus's root and the dispatcher", function()
    local group = add(root, model.GroupNode, "private")
    local private = events.Dispatcher.new(group)
    local bystander = implement(events.Handler, "handleEvent", function() error("ran for a deleted event") end)
    local wrecker = implement(events.Handler, "handleEvent", function()
        root:delSub(group)
        private:eventIntData("p", 1)
        private:registerHandler("boom", bystander.this)
        private:delete()
    end)
    private:registerHandler("boom", bystander.this)
    private:registerHandler("boom", wrecker.this)
    private:beginEvent("boom")
    private:endEvent()
    test.isNil(root:lookup("private"))
end)
