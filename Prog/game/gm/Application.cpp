/*
 * Sets up the game's file system from two folders, the download cache and the data, and takes down
 * its own share in term before the base class ends. The object also makes itself known to getApp
 * for as long as it lives.
 */
#include "game/gm/Application.h"

#include "fs/async/Manager.h"
#include "fs/async/multimount/MultiMountDriver.h"
#include "fs/async/posix/DriverPosixPath.h"
#include "game/cache/Cache.h"
#include "game/gm/CacheDriverHolder.h"
#include "game/gm/CachedDataDriver.h"
#include "gfx/tex/ext/android/TexturePackInfo.h"
#include "os/tizen/Tackle.h"

namespace gm {
namespace {

using gfx::tex::ext::android::TexturePackInfo;

constexpr uint32_t cacheRequestSlots = 16;
constexpr uint32_t dataRequestSlots = 4;

Application* application = nullptr;

std::string const& dataPath() {
    return os::tizen::Tackle::instance()->dataPath();
}

} // namespace

Application::Application() {
    application = this;
}

Application::~Application() {
    application = nullptr;
}

void Application::term() {
    cache::CacheDriverHolder::destroyInstance();
    TexturePackInfo::unmountPacks();
    APPLICATION::term();
}

bool Application::setupFileSystem() {
    fs::async::DriverPtr cacheDriver;
    fs::async::DriverPtr dataDriver;
    fs::async::DriverPtr both;
    fs::async::posix::createDriverPosixPath(cacheDriver, cacheRequestSlots, cache::getCacheFolder().c_str());
    fs::async::posix::createDriverPosixPath(dataDriver, dataRequestSlots, dataPath().c_str());
    // CachedDataDriver uses its driver without a check, so it is made only around one that exists.
    fs::async::DriverPtr const cachedData = cacheDriver ? new CachedDataDriver(cacheDriver) : nullptr;
    fs::async::multimount::createMultiMountDriver<2>(both, cachedData, dataDriver);
    bool const mounted = fs::async::Manager::instance()->mount(both, "/");

    // The holder gets the bare driver, not the filtered one, so isInCache also finds scripts that
    // the mounted file system hides.
    cache::CacheDriverHolder::createInstance(cacheDriver);
    TexturePackInfo::mountPacks();
    // A missing cache is tolerated, but without the data folder the set-up fails even if the mount
    // succeeded.
    return mounted && dataDriver;
}

std::string Application::logFilePath() const {
    return dataPath() + "velmora.log";
}

Application* getApp() {
    return application;
}

} // namespace gm
