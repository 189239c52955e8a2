-- Sets up a picture before the first frame, for GameTests.cpp to look at.

local function place(node, y, z)
    local position = math.Vector3.new_local()
    position.y, position.z = y, z
    asset.setPos(node, position)
end

asset.AssetManager.instance():load("assets/slider")
local slider = asset.AssetManager.instance():getAsset("assets/slider")
local camera = slider:findSceneCamera("front")
place(slider:findNode("eye"), -1, 5)

local portraits = avatar.GameAvatarRenderer.instance()
local blue = gfx.Color.new_local(0, 0, 1, 1)
local portrait = portraits:create(slider, camera, 64, 64, "rest", blue)

card = swf.FlashRef:new_local("card")
local movie = card:getFlashInstance()
movie:replaceByGfxTexture("portrait", portrait:getTexture())
movie:replaceByGfxTexture("icon", avatar.FacebookAvatarRenderer.instance():loadTexture("friend"))
view = avatar.test.AvatarTest.new_local(slider, camera, 1, 1, nil, gfx.Color.new_local(0, 1, 0, 1))

test.case("a destroyed item lasts for the rest of its frame", function()
    local item = portraits:create(slider, camera, 8, 8, nil, blue)
    local texture = item:getTexture()
    portraits:destroy(item)
    portraits:destroy(item)
    test.isTrue(item:getTexture())
    test.waitFrames(1)
    test.isTrue(isVoidPtrNull(item) and isVoidPtrNull(texture))
    portraits:destroy(item)
    test.isNil(portraits:create(slider, camera, 0, 8, nil, blue))
    test.isNil(avatar.SimpleAvatarRenderer.instance())
end)

test.case("texts are fitted with a label's font, and the results outlive their strings", function()
    local strings = utils.stringUtils
    local font = movie:getLabelController("caption"):getFont()
    local text = ("word "):rep(40)
    local wrapped = strings.strC(strings.wordWrapChar(font, text, 200))
    test.contains(wrapped, "word\nword")
    local wide = strings.strW(strings.wordWrapWChar(font, utils.utf8Toutf16(text), 200))
    collectgarbage()
    test.equal(utils.utf16Toutf8(wide), wrapped)
    test.equal(strings.strC(strings.getMaxStrChar(font, text, -1)), "")
    test.isNil(strings.strW(strings.getMaxStrWChar(font, nil, 200)))
end)
