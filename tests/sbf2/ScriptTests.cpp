/*
 * Checks bundle loading end to end, through a running game and through a Lua script that drives a
 * loader directly. A builder writes a primary file and its secondary files into a data folder, and
 * the scripts then load them by path. The game tests put files and configuration in place before
 * the script runs and judge by its result. The loader test runs one load and unload cycle twice
 * and measures memory only around the second.
 */
#include "coll/ext/imp/ShapeImporter.h"
#include "game/luabind/LuaBindings.h"
#include "gfx/tex/Texture.h"
#include "gfx/tex/TextureItem.h"
#include "tests/sbf2/LoaderFixture.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/lua_host/LuaHost.h"
#include "tests/support/memory/PoolBalance.h"
#include "tools/builder/coll/CollisionShapes.h"
#include "tools/builder/gfx/TextureBuilder.h"

namespace sbf2 {
namespace {

using coll::ext::imp::ShapeImporter;
using gfx::tex::TextureItem;

/// A shape in the primary file needs a texture in "textures.sbf"; "extra.sbf" is loaded only on request.
builder::SbfBuilder gameBundle(std::string const& path) {
    builder::Image texture;
    builder::TextureBuilder("wall", builder::Texels::filled(4, 4, 0xFFFF0000)).addTo(texture);
    builder::Image shape;
    builder::addSphereShape(shape, 1);

    builder::SbfBuilder bundle(path);
    uint16_t const wall = bundle.addEntry(
        {TextureItem::typeName, TextureItem::version, bundle.addFile("textures.sbf")}, texture);
    // The index of the texture entry goes into the references, so the texture has to be added
    // first. This entry names no file and so belongs to the primary one.
    bundle.addEntry(
        {.typeName = ShapeImporter::typeName, .version = ShapeImporter::version, .references = {wall}},
        shape);
    bundle.addEntry({ShapeImporter::typeName, ShapeImporter::version, bundle.addFile("extra.sbf")}, shape);
    return bundle;
}

TEST(SbfInGame, ScriptsAndTheKernelLoadBundles) {
    support::GameRun game;
    gameBundle("/maps/arena.sbf").writeTo(game.dataPath());
    gameBundle("/db/game.sbf").writeTo(game.dataPath());
    game.writeData("config.gm", "Set DBFile \"/db/game.sbf\"");
    game.writeData("autoexec.gm", "LoadSbfFile extra.sbf 0");
    EXPECT_TRUE(game.runScript("tests/sbf2/Loading.lua"));
}

TEST(SbfInGame, AMissingDatabaseIsLoggedAndTheGameGoesOn) {
    support::GameRun game;
    // Nothing is written at this path, so the load fails. That the script runs at all shows that
    // the game went on.
    game.writeData("config.gm", "Set DBFile \"/db/game.sbf\"");
    EXPECT_TRUE(game.runScriptText(
        R"(test.case("log", function() test.contains(test.log(), "DB file wasn't loaded 5") end))"));
}

TEST_F(SbfLoader, PoolsBalanceWhenAScriptLoadsAndUnloads) {
    ShapeImporter const importer;
    builder::Image shape;
    // The inner call is an argument, so the sphere is in the image before the list that points to
    // it is added.
    builder::addListShape(shape, {&builder::addSphereShape(shape, 1)});
    uint8_t const other = bundle.addFile("b.sbf");
    uint16_t const inOther = bundle.addEntry({ShapeImporter::typeName, ShapeImporter::version, other}, shape);
    addNote("a", {.references = {inOther}});
    bundle.writeTo(data.path(""));

    support::LuaHost lua(registerLuaBindings);
    // finish() steps the loader while the status is 1 or 2 and accepts only 0 as the end.
    // Unloading is stepped in the same way, so delete() comes after the second finish().
    constexpr char const* cycle = R"(
        local loader = sbf2.SBF_LOADER_FAST.new()
        local function finish()
            local status
            repeat status = loader:ProcessYield(1) until status ~= 1 and status ~= 2
            assert(status == 0)
        end
        loader:LoadPrimarySBF("/maps/a.sbf", nil, 0)
        finish()
        loader:UnloadPrimarySBF()
        finish()
        loader:delete())";
    // The first run enters the names into the data manager's table, where they stay.
    ASSERT_TRUE(lua.run(cycle));
    support::PoolBalance const balance;
    ASSERT_TRUE(lua.run(cycle));
    // The calls are taken once for both cycles, so the part "+a=a-a" has to appear twice.
    EXPECT_EQ(notes.takeCalls(), "+a=a-a+a=a-a");
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

} // namespace
} // namespace sbf2
