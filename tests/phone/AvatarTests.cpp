/*
 * Checks the way of avatar pictures from a provider on a worker thread, through uploads run by the
 * callback executor, to textures on the screen. GatedProvider stops the worker in each fetch, so
 * that a test can rename, reuse or destroy the target at an exact moment. The tests then call
 * process on their own thread and judge the result by drawn colours and by the number of pictures
 * still lent out.
 */
#include "asset/AssetManager.h"
#include "game/avatar/FacebookAvatarRenderer.h"
#include "game/avatar/GameAvatarRenderer.h"
#include "game/avatar/SimpleAvatarRenderer.h"
#include "game/luabind/LuaBindings.h"
#include "rend/FastHUDRenderer.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/assets/SliderAsset.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/gl/GlScreen.h"
#include "tests/support/lua_host/LuaHost.h"
#include "threadutil/CallbackExecutor.h"

#include <thread>

namespace {

using namespace avatar;
using gfx::tex::Texture;
using support::isNear;
using support::Rgb;
using testing::ElementsAre;

constexpr Rgb black = {0, 0, 0};
constexpr Rgb red = {255, 0, 0};
constexpr Rgb grey = {169, 169, 169};

/// Has a red picture for every name but "none". Each fetch waits for the test's permission.
class GatedProvider : public FixedSizeImageProvider {
public:
    explicit GatedProvider(uint32_t side) : FixedSizeImageProvider(side, side) {}

    gfx::Argb* getImage(char const* name) override {
        // The name is stored before the counter rises, so a test that sees the new count can read
        // the list while the worker stands at the gate.
        _names.push_back(name);
        ++_begun;
        // The limit keeps a forgotten permission from hanging the run for good.
        _gate.timedWait(60'000'000);
        if (name == std::string("none")) {
            // Nothing is lent here, so no release is due for it.
            return nullptr;
        }
        ++lent;
        auto* const pixels = new gfx::Argb[width * height];
        std::fill_n(pixels, width * height, 0xFFFF0000);
        return pixels;
    }

    void releaseImage(gfx::Argb* pixels) override {
        delete[] pixels;
        --lent;
    }

    /// Returns once the worker waits in that fetch, counted from 1, and gives the names up to it.
    std::vector<std::string> runToFetch(int number) {
        // Reaching fetch N takes permission for the N - 1 before it. Permissions already given
        // count too, so the numbers run on over the provider's whole life.
        while (_allowed < number - 1) {
            allowNextFetch();
        }
        EXPECT_TRUE(support::waitUntil([&] { return _begun == number; }));
        return _names;
    }

    void allowNextFetch() {
        ++_allowed;
        _gate.post();
    }

    std::atomic<int> lent = 0;

private:
    std::vector<std::string> _names;
    thread::CountedCondition _gate;
    std::atomic<int> _begun = 0;
    int _allowed = 0;
};

class Avatars : public testing::Test {
protected:
    Rgb colorOf(Texture* texture, Rect const& area = {0, 0, 1, 1}) {
        float const u = (area.left + area.right) / 2;
        float const v = (area.top + area.bottom) / 2;
        // All corners share one texture coordinate, so the whole quad shows the colour at the
        // centre of the area.
        rend::FastHUDRenderer::Vertex const corners[] = {
            {0, 0, u, v}, {9, 0, u, v}, {9, 9, u, v}, {0, 9, u, v}};
        screen.nextFrame();
        hud->drawScreenTriangles(corners, 4, gfx::opaqueWhite, texture, 0);
        return screen.capture().at(4, 4);
    }

    /// Runs the uploads until `condition` holds.
    template <class Condition>
    bool uploadUntil(Condition condition) {
        return support::waitUntil([&] {
            // Finished pictures wait in the executor, and without this call no upload would ever
            // happen.
            executor->process();
            return condition();
        });
    }

    support::GlScreen screen{200, 120};
    crt::ComponentUse<rend::FastHUDRenderer> hud;
    crt::ComponentUse<gfx::tex::CommonTexture> textures;
    cstl::ScopedSingleton<threadutil::CallbackExecutor> executor{1024u};
};

TEST_F(Avatars, TheCacheFetchesTheNewestFirstAndReusesTheLeastRecent) {
    auto const provider = std::make_shared<GatedProvider>(512);
    FixedSizeImageCache cache(provider, mem::defaultPool());
    Rect const a = cache.getRect("a");
    // Four cells of 512 fit in a texture of 1024. The rect is inset by half a texel, so that
    // filtering does not reach into the next cell.
    EXPECT_EQ(a, (Rect{0.5f / 1024, 0.5f / 1024, 511.5f / 1024, 511.5f / 1024}));
    provider->runToFetch(1);
    // The worker is held in the fetch of "a", so these three requests pile up and show the order
    // of the queue.
    cache.getRect("waits");
    Rect const none = cache.getRect("none");
    Rect const b = cache.getRect("b");
    EXPECT_THAT(provider->runToFetch(4), ElementsAre("a", "b", "none", "waits"));

    // The picture of "b" is on its way when its cell goes to another key.
    EXPECT_EQ(cache.getRect("a"), a);
    // The cell of "none" is taken and not that of the older "waits", whose fetch is still under
    // way. Asking for "a" just before has made it recent and so protects it.
    EXPECT_EQ(cache.getRect("c"), none);
    EXPECT_EQ(cache.getRect("d"), b);
    executor->process();
    EXPECT_THAT(colorOf(cache.getTexture(), a), isNear(red));
    // The cell belongs to "d" by now, so the picture of "b" was returned without being drawn into
    // it.
    EXPECT_THAT(colorOf(cache.getTexture(), b), isNear(black));
    EXPECT_EQ(provider->lent.load(), 0);

    screen.goToBackgroundAndBack();
    cache.getRect("a");
    // The texture lost its content in the background, so "a" is fetched again, ahead of the queued
    // "c" and "d".
    EXPECT_EQ(provider->runToFetch(5).back(), "a");
    provider->allowNextFetch();
}

TEST_F(Avatars, PicturesForWhatIsGoneOrRenamedAreOnlyHandedBack) {
    auto const provider = std::make_shared<GatedProvider>(4);
    auto const makeIcon = [&] { return textures->createFilledTexture(4, 4, gfx::opaqueBlack, "icon"); };
    Texture* const shown = makeIcon();
    Texture* const renamed = makeIcon();
    Texture* const destroyed = makeIcon();
    Texture* const orphaned = makeIcon();
    {
        IconLoader loader(provider);
        // Requests made before start fix the queue. A new name drops the old request and goes to
        // the end, while repeating the same name keeps its place: hence "a" before "b", and
        // "replaced" is never fetched.
        loader.request(shown, "replaced");
        loader.request(renamed, "a");
        loader.request(shown, "b");
        loader.request(renamed, "a");
        loader.request(destroyed, "c");
        loader.request(orphaned, "d");
        loader.start();
        EXPECT_THAT(provider->runToFetch(4), ElementsAre("a", "b", "c", "d"));
        // At this point "a", "b" and "c" are fetched but not uploaded, and "d" is held at the
        // gate. Only "b" still has a valid target when process runs.
        loader.request(renamed, "none");
        textures->destroyTexture(destroyed);
        executor->process();
        provider->runToFetch(5);
        // Frees the worker from its last fetch before the loader is destroyed.
        provider->allowNextFetch();
    }
    // The picture of "d" may still be queued here. It must be handed back without touching the
    // loader, which is gone, so that icon stays black.
    executor->process();
    EXPECT_THAT(colorOf(shown), isNear(red));
    EXPECT_THAT(colorOf(renamed), isNear(black));
    EXPECT_THAT(colorOf(orphaned), isNear(black));

    {
        FixedSizeImageCache cache(provider, mem::defaultPool());
        cache.getRect("e");
        provider->runToFetch(6);
        // When the cache goes, "e" is fetched but not uploaded and "f" is just being fetched; both
        // must come back to the provider.
        cache.getRect("f");
        provider->runToFetch(7);
        provider->allowNextFetch();
    }
    executor->process();
    EXPECT_EQ(provider->lent.load(), 0);
}

TEST_F(Avatars, IconsAreGreyUntilTheirPictureComesAndAreReusedOldestFirst) {
    FacebookAvatarRenderer renderer(2, 50, 50);
    Texture* const a = renderer.loadTexture("a");
    Texture* const b = renderer.loadTexture("b");
    EXPECT_THAT(colorOf(a), isNear(grey));
    constexpr Rgb middle = {122, 122, 0};
    auto const bothArrived = [&] {
        return colorOf(a).distanceTo(middle) < 9 && colorOf(b).distanceTo(middle) < 9;
    };
    EXPECT_TRUE(uploadUntil(bothArrived));

    EXPECT_EQ(renderer.loadTexture("a"), a);
    // There are only two icons, and "a" was used last, so "c" takes over the texture of "b" and
    // turns it grey until its own picture comes.
    EXPECT_EQ(renderer.loadTexture("c"), b);
    EXPECT_THAT(colorOf(a), isNear(middle));
    EXPECT_THAT(colorOf(b), isNear(grey));

    screen.goToBackgroundAndBack();
    EXPECT_THAT(colorOf(a), isNear(grey));
    // The middle of each picture has the same colour, so the check also holds now that the second
    // texture belongs to "c".
    EXPECT_TRUE(uploadUntil(bothArrived));
}

TEST_F(Avatars, TheSimpleRendererDrawsAClippedSquare) {
    SimpleAvatarRenderer renderer(256 * 1024);
    support::LuaHost const lua(registerLuaBindings);
    lua.setGlobal("renderer", &renderer);
    EXPECT_TRUE(lua.run(R"(
        local rect, clip = r3dRECT.new_local(), r3dRECT.new_local()
        rect.x1, rect.y1, rect.x2, rect.y2 = 0.1, 0.1, 0.6, 1
        clip.x1, clip.y1, clip.x2, clip.y2 = 0, 0, 1, 0.6
        renderer:pushFacebookAvatar('a', rect, clip)
    )"));
    // The square starts at 0.7 and its clip ends at 0.5, so nothing of it may show up in the count
    // below.
    renderer.pushFacebookAvatar("b", {0.7f, 0.7f, 1, 1}, {0, 0, 0.5f, 0.5f});
    // Each poll draws anew, because a picture that has arrived is seen only in the next rendering.
    auto const draw = [&] {
        screen.nextFrame();
        renderer.render();
        return screen.capture();
    };
    // The square reaches from (20, 12) to (120, 112), and is cut at y = 72.
    EXPECT_TRUE(uploadUntil([&] { return draw().at(118, 70).distanceTo({242, 143, 0}) < 6; }));
    support::Picture const picture = draw();
    // The visible part is 100 wide and 72 - 12 = 60 high; the rest of the screen has to stay
    // black.
    EXPECT_NEAR(picture.count(black, picture.area(), 0), 200 * 120 - 100 * 60, 9);

    renderer.clear();
    EXPECT_THAT(draw().at(118, 70), isNear(black));
}

TEST_F(Avatars, APortraitLeavesTheShapesOfTheLoadingScreenAlone) {
    support::DataFolder const data;
    cstl::ScopedSingleton<asset::AssetManager> const assets;
    data.write("slider", support::sliderAsset("/slider"));
    ASSERT_TRUE(assets->load("/slider"));
    std::unique_ptr<asset::AssetRef> const slider(assets->getAsset("/slider"));
    GameAvatarRenderer portraits;

    screen.nextFrame();
    auto const drawDot = [&](float x) {
        rend::FastHUDRenderer::Vertex const corners[] = {{x, 0, 0, 0}, {x + 1, 0, 0, 0}, {x, 99, 0, 0}};
        hud->drawScreenTriangles(corners, std::size(corners), 0xFFFF0000, nullptr, 0);
    };
    // One dot is drawn before the thread starts, so the HUD is already in use when the portrait is
    // created.
    drawDot(0);
    std::thread uiThread([&] {
        // The second thread needs a context of its own for its GL calls while this one goes on
        // drawing.
        screen.device().enterContext(gfx::ios::oes20::Context::Upload);
        EXPECT_TRUE(portraits.create(*slider, *slider->findSceneCamera("front"), 8, 8, nullptr, {}));
        screen.device().leaveContext();
    });
    for (float x = 1; x < 200; ++x) {
        drawDot(x);
    }
    // The thread uses locals by reference, so it has to end before they do.
    uiThread.join();
    support::Picture const picture = screen.capture();
    // Each dot covers one pixel of the top row, so a shape disturbed by the other thread leaves a
    // gap in the 200.
    EXPECT_EQ(picture.count(red, {0, 0, 200, 1}, 0), 200);
}

} // namespace
