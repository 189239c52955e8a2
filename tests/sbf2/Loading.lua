local Loader = sbf2.SBF_LOADER_FAST
local registry = sbf2.LOADER_CLASS.instance()

-- Gives the loader a millisecond of each frame.
local function finish(loader)
    return test.waitUntil(function()
        local status = loader:ProcessYield(1)
        return status ~= sbf2.SBF_RC_IN_PROGRESS and status ~= sbf2.SBF_RC_PENDING and status
    end)
end

test.case("the kernel keeps the database loaded, and serves the start-up script's command", function()
    local database, index = registry:FindLoader("extra.sbf", 0)
    test.equal({ database:GetPrimarySBFName(), index }, { "/db/game.sbf", 2 })
    test.contains(test.log(), "Request to load additional sbf file 2: extra.sbf")
    test.waitUntil(function() return database:IsLoaderIdle() == sbf2.SBF_RC_SUCCESS end)

    database:delete()
    test.equal(database:GetFileCount(), 3, "a borrowed loader is not the script's to delete")
end)

test.case("a bundle is loaded, unloaded and loaded again over several frames", function()
    local loader = Loader.new()
    for _ = 1, 2 do
        test.equal(loader:LoadPrimarySBF("/maps/arena.sbf", nil, 0), sbf2.SBF_RC_IN_PROGRESS)
        test.equal(finish(loader), sbf2.SBF_RC_SUCCESS)
        test.isTrue(loader:isParseQueueEmpty())
        test.equal(loader:LoadSBFFile(loader:FindFileName("Extra.sbf")), sbf2.SBF_RC_IN_PROGRESS)
        test.equal(finish(loader), sbf2.SBF_RC_SUCCESS)

        local record = test.isTrue(loader:GetFileInfo(2))
        test.isNil(loader:GetFileInfo(3))
        test.isNil(loader:GetFileInfo(-1))
        test.equal(loader:UnloadPrimarySBF(), sbf2.SBF_RC_IN_PROGRESS)
        test.equal(finish(loader), sbf2.SBF_RC_SUCCESS)
        test.isTrue(isVoidPtrNull(record))
    end
    loader:delete()
    loader:delete()
    test.isNil(loader:GetFileCount())
end)

test.case("an empty loader and a fruitless search have their answers", function()
    local loader = Loader.new_local()
    loader:delete()
    test.equal({ loader:LoadPrimarySBF(nil, nil, 0), loader:IsPrimarySBFLoad(), loader:IsLoaderIdle() }, { 5, 5, 0 })
    test.equal({ loader:FindFileName(nil), loader:GetFileCount(), loader:LoadSBFFile(1) }, { 255, 0, 5 })
    test.equal({ registry:FindLoader("nothing", 300) }, { nil, 44 })
    test.equal({ registry:FindLoader(nil, 7) }, { nil, 7 })
end)

test.case("a loader that the script forgets goes with the Lua state", function()
    local loader = Loader.new()
    loader:LoadPrimarySBF("/maps/arena.sbf", nil, 0)
    test.equal(finish(loader), sbf2.SBF_RC_SUCCESS)
end)
