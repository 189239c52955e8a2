-- Sets up a picture before the first frame, for GameTest.cpp to look at.

font3.DatamngFontProvider.instance():loadFontDataFromFile("Bitmap")
vectorfont.VectorFontProvider.instance():loadFontData("Sans", "sans.ttf", 28, 72, 72):setWordSpacePt(9)

menu = swf.FlashRef:new_local("menu")
local movie = menu:getFlashInstance()
movie:getMovieController("slider"):gotoFrame(-1)
movie:setTextByLabel("latin", "Wavy fjords, quickly!")
local latin = movie:getLabelController("latin")
latin:setColor255(255, 255, 0, 0)
latin:forceSetFontScale(0.5)
latin:setSizes(0.2, 1)
movie:setTextByLabel("cyrillic", "greeting")
movie:getLabelController("cyrillic"):setColor1(1, 1, 1, 0)
movie:getLabelController("vector"):setFont("Sans")
movie:getLabelController("vector"):setColor255(255, 255, 0, 255)
movie:setTranslatedTextByLabel("vector", movie:getLabelController("cyrillic"):getTextW())
local isReplaced = movie:replaceByTexture("icon", "Textures/green.tex")

-- Beyond the levels that the game draws.
tooHigh = swf.FlashRef:new_local("menu")
tooHigh:setLevel(101)

test.case("the picture is set up", function()
    test.isTrue(isReplaced)
end)
