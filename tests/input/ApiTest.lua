local proxy = ui.InputProxy.instance()
local map = ui.InputProxy.getInputMap()
local NONE = 4294967296

local function ids(device)
    local list, all = map:getVirtualDevice(device), {}
    for index = 0, list:size() - 1 do
        all[index + 1] = list:item(index)
    end
    return all
end

test.case("the codes have their numbers", function()
    test.equal({ ui.InputCode_Reject, ui.InputCode_Custom9, ui.InputCode_RstickDown, ui.InputCode_CursorEnter,
        ui.InputCode_CursorDragLeave, ui.InputCode_CursorSwipeDown, ui.InputCode_Count, ui.StateCode_SingleBack,
        ui.VirtualDeviceId_All }, { 5, 15, 25, 26, 35, 39, 40, 3, NONE })
end)

test.case("a virtual device is a set of at most eight real ones", function()
    local list = map:getVirtualDevice(1)
    for _, id in ipairs({ 2, 3, 2, ui.RealDeviceId_None }) do
        list:add(id)
    end
    list:del(1)
    test.equal(ids(1), { 3, 2 })
    test.equal(map:getOneRealDeviceByVirtualDevice(1), NONE)
    test.equal(map:getFirstVirtualDeviceByRealDevice(2), 1)
    test.equal(map:getFirstVirtualDeviceByRealDevice(1), NONE)

    list:swapWith(map:getVirtualDevice(7))
    map:setVirtualDeviceAsRealDevice(2, ui.RealDeviceId_None)
    test.equal({ ids(1), ids(2), ids(7) }, { { 7 }, {}, { 3, 2 } })
    for id = 10, 20 do
        list:add(id)
    end
    test.equal(list:size(), 8)
    map:resetVirtualDevicesToDefault()
    test.equal(ids(1), { 1 })
end)

test.case("an index out of range finds nothing", function()
    for _, index in ipairs({ -1, 8, 1e9, NONE }) do
        test.isNil(map:getVirtualDevice(index))
        test.isNil(map:getVirtualDevice(0):item(index))
    end
    map:swapVirtualDeviceMaps(0, 8)
    map:setVirtualDeviceAsRealDevice(0, 8)
    map:setVirtualDeviceAsRealDevice(8, 0)
    map:setRealDeviceEnabled(8, true)
    map:setRealDeviceInputCodeSens(40, 8, 0, 0)
    map:setAllRealDevicesInputCodeSens(-1, 0, 0)
    map:setAllRealDevicesAllInputCodesSens(0, 0)
    test.equal(ids(0), { 0 })
    test.equal(map:getOneRealDeviceByVirtualDevice(9), NONE)
    test.equal({ map:isRealDeviceEnabled(8), map:isRealDeviceConnected(0), map:isRealDeviceConnected(8) },
        { false, true, false })
end)

test.case("the obsolete methods warn and work", function()
    proxy:setDeviceMap(0, 4)
    test.equal(proxy:getDeviceMap(0), 4)
    proxy:resetDeviceMap()
    proxy:setDeviceMask(3, false)
    test.equal({ ids(0), map:isRealDeviceEnabled(3) }, { { 0 }, false })
    proxy:resetDeviceMask()
    test.isTrue(map:isRealDeviceEnabled(3))
    proxy:setInputCodeSens(0, 0, 1, 1)
    test.contains(test.log(), "ui::InputProxy::resetDeviceMap() is obsolete and will be removed, use the same " ..
        "ui::InputProxy::getInputMap().resetVirtualDevicesToDefault() instead")
    test.contains(test.log(), "use the same from ui::InputProxy::getInputMap().setRealDeviceInputCodeSens() instead")
end)

test.case("a collected listener or handler is forgotten", function()
    for _, Listener in ipairs({ ui.DevicesListener, ui.input.DevicesListener }) do
        held = Listener()
        map:setDevicesListener(held.this)
        test.isTrue(map:getDevicesListener())
        held = nil
        collectgarbage()
        test.isNil(map:getDevicesListener())
    end

    held = ui.InputHandler()
    local adaptor = ui.InputProxy.getAdapter(held.this)
    proxy:addHandler(held.this)
    test.equal({ adaptor:isValid(), adaptor:isValidCursor(), adaptor:getDevice() }, { true, false, NONE })

    adaptor:setDevice(3)
    adaptor:setState(ui.StateCode_SimpleKey)
    test.equal({ adaptor:getDevice(), adaptor:getState(), adaptor:hasInputCodes() }, { 3, 2, true })
    adaptor:clearCodes()
    proxy:addCursorHandler(held.this)
    test.equal({ adaptor:hasInputCodes(), adaptor:isValidCursor() }, { false, false }, "nobody to serve")
    held = nil
    collectgarbage()
    test.equal(adaptor:isValid(), false)
    test.waitFrames(1)
    test.isNil(adaptor:getDevice())
    test.equal(proxy:isDefaultUi(), false)
end)
