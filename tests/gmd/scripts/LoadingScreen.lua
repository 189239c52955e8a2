font3.DatamngFontProvider.instance():loadFontDataFromFile("Blocks")

test.case("primitives change while the render thread draws them", function()
    local manager = gmd.Manager.instance()
    local text, mark = gmd.Text.create(), gmd.Mark.create()
    manager:add(text)
    manager:add(mark)
    local loading = swf.FlashRef:new_local("loading")
    gm.loadingScreenBegin(loading:getFlashInstance())

    -- The script never yields, so only the render thread can take a witness off the screen.
    local deadline = timer.getMilliseconds() + 120 * 1000
    for frame = 1, 10 do
        local witness = gmd.Circle.create()
        manager:put(witness):lifetime(-1)
        local round = 0
        while manager:has(witness) do
            round = round + 1
            local font = round % 2 == 0 and "Blocks" or nil
            text:text("abc " .. round):font(font):color3f(1, 0, 0)
            mark:text("a\nb" .. round):font(font):pos(0, frame / 10, 0)
            test.isTrue(timer.getMilliseconds() < deadline, "the render thread draws")
        end
    end
    gm.loadingScreenEnd()
end)
