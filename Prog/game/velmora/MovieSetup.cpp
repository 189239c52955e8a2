/*
 * Shares one memory pool between the two font modules and ties the movie manager to the loading
 * screen. The configuration must precede the start of these modules, and the pool is released
 * after their stop.
 */
#include "game/velmora/MovieSetup.h"

#include "font3/FontLibrary.h"
#include "game/gm/LoadingScreen.h"
#include "gfx/rhw/Device.h"
#include "mem/CreatePool.h"
#include "swf/FlashInstance.h"
#include "swf/FlashManager.h"
#include "swf/prick/Pricker.h"
#include "vectorfont/Manager.h"

namespace gm {
namespace {

constexpr size_t fontPoolBytes = 2 * 1024 * 1024;
constexpr font3::NativeResolution fontResolution = {1024, 768};

constexpr uint32_t hitPoints = 8192;

void onMovieDestroying(swf::FlashInstance* movie) {
    loadingScreenForget(movie);
}

} // namespace

void configureMoviesAndFonts() {
    // The loading screen lays texts out on the render thread.
    constexpr bool isThreadSafe = true;
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "font-pool", fontPoolBytes, mem::defaultPool(), isThreadSafe);
    // If the separate pool can't be created, the fonts use the default one instead of failing.
    if (!pool) {
        pool = mem::defaultPool();
    }
    font3::FontLibrary::configure({.pool = pool, .nativeResolution = fontResolution});
    vectorfont::Manager::configure({.pool = pool});
    swf::prick::Pricker::configure({.pointCapacity = hitPoints});
}

void releaseFontPool() {
    // An empty configuration replaces the one that refers to the pool.
    font3::FontLibrary::configure({});
    vectorfont::Manager::configure({});
}

bool startMovies() {
    swf::FlashManager::createInstance();
    // The result tells only whether the handler was connected.
    return swf::FlashInstance::destroyingEvent().connect(onMovieDestroying);
}

void stopMovies() {
    // Disconnected first, so that movies destroyed along with the manager no longer reach the
    // loading screen.
    swf::FlashInstance::destroyingEvent().disconnect(onMovieDestroying);
    swf::FlashManager::destroyInstance();
}

void updateFontViewport() {
    // Called at the start of each picture, so a changed viewport takes effect with the next one.
    font3::FontLibrary::instance()->setViewport(gfx::rhw::Device::instance()->getViewport());
}

} // namespace gm
