/*
 * Sets up a small world for action-point tests and drives it by hand. The constructor writes a
 * movie and a texture and runs the Lua helpers; after that a test calls `touch`, `step` and `draw`
 * in this order, because a touch shows its effect only once a step has updated the input manager.
 */
#include "tests/support/arena/Arena.h"

#include "embedded/Arena.lua.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/luabind/LuaBindings.h"
#include "tools/builder/gfx/TextureBuilder.h"

namespace support {
namespace {

// The loop starts at 1, so frame 0 stays empty, and frame 3 has the mark at x = 30. One shape
// serves all four placements.
builder::Clip& markClip(builder::MovieBuilder& movie, std::string const& name, float row) {
    builder::Clip& clip = movie.clip(name, 5).framesPerSecond(10);
    swf::Shape& mark = movie.rectangle({0, 10 * row, 10, 10}, {.color = gfx::opaqueBlack});
    for (uint32_t frame = 1; frame < 5; ++frame) {
        clip.place(mark, {.x = 10 * static_cast<float>(frame)}).onlyIn(frame);
    }
    return clip;
}

} // namespace

void writeOrb(std::string const& dataFolder) {
    builder::MovieBuilder orb("orb", 100, 50);
    orb.root().place(orb.rectangle({0, 0, 100, 50}, {.color = 0xFF00FF00}));
    orb.root().place(markClip(orb, "in", 0));
    builder::Clip& out = markClip(orb, "out", 1);
    out.place(markClip(orb, "child", 4));
    orb.root().place(out);
    orb.root().place(markClip(orb, "once", 2));
    orb.root().place(markClip(orb, "loop", 3));
    orb.writeTo(dataFolder);
}

Arena::Arena() : lua(registerLuaBindings) {
    // The members are complete before this body runs, so the stage's folder exists. The files go
    // first and are in place when the script runs.
    writeOrb(stage.data.path());
    builder::TextureBuilder("white", builder::Texels::filled(2, 2, gfx::opaqueWhite))
        .writeTo(stage.data.path());
    prepareScripts();
}

void Arena::prepareScripts() const {
    EXPECT_TRUE(lua.run(embedded::Arena_lua));
}

void Arena::touch(Finger::Type type, uint32_t id, math::Vector2 const& pixel) const {
    math::Vector2 const ucs = ap::screenToUCS(pixel);
    inp::findTouchDevice()->rpc_applyTouchAction(Finger{type, id, 0, ucs.x, ucs.y, 0});
}

void Arena::step(float dt, int count) const {
    for (int frame = 0; frame < count; ++frame) {
        // Input goes first, so that `manager` can react to this step's touches. Movies advance
        // before it, so one that it starts now gets its first movie update in the next step.
        inp::Manager::instance()->update();
        stage.movies->update(dt);
        manager->update(dt);
    }
}

Picture Arena::draw() const {
    stage.screen.nextFrame();
    manager->render(camera->getCamera());
    renderEvent->emit(camera->getCamera());
    return stage.screen.capture();
}

} // namespace support
