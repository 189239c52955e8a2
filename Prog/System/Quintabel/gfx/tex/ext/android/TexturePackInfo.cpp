/*
 * Decides where texture paths lead. Every archive that can be opened is mounted at a place of its
 * own, then the first usable one in table order becomes the target of the redirections. Paths
 * under "/textures" work with or without a pack, since they fall back to the loose folder.
 */
#include "gfx/tex/ext/android/TexturePackInfo.h"

#include "fs/async/FileHandle.h"
#include "fs/async/Manager.h"
#include "fs/async/gamearchive/GameArchiveRandomAccessDriver.h"
#include "fs/async/remap/RemapDriver.h"
#include "gfx/LogChannel.h"
#include "gfx/tex/PixelFormat.h"
#include "ovs/Log.h"

#include <string>

namespace gfx::tex::ext::android {
namespace {

struct Pack {
    std::string archivePath() const { return "/textures." + std::string(name) + ".ga"; }
    std::string mountPath() const { return "/Textures/" + std::string(name); }

    char const* name;
    /// The most demanding of its formats.
    PixelFormat format;
};

// The order is the preference: a driver that takes both dxt and etc gets dxt when both archives
// are there. The rgba pack needs no extension, so any driver can use it.
constexpr Pack packs[] = {
    {"dxt", PixelFormat::Dxt5}, {"etc", PixelFormat::Etc1}, {"rgba", PixelFormat::Rgba8}};

constexpr uint32_t requestSlots = 16;
constexpr char const* looseFolder = "/Textures";
constexpr char const* selectedFolder = "/textures";

bool mountArchive(Pack const& pack) {
    std::string const path = pack.archivePath();
    // The temporary handle only tests whether the archive can be opened.
    if (!fs::async::FileHandle(path.c_str())) {
        return false;
    }
    OVS_LOG_REPORT(logChannel) << "Archive pack found: " << path.c_str();
    fs::async::DriverPtr driver;
    fs::async::gamearchive::createGameArchiveRandomAccessDriver(driver, requestSlots, path.c_str(),
                                                                fs::async::IgnoreCase);
    return fs::async::Manager::instance()->mount(driver, pack.mountPath().c_str());
}

// Makes paths below `from` read from `to`.
void redirect(char const* from, std::string const& to) {
    fs::async::DriverPtr driver;
    fs::async::remap::createRemapDriver(driver, to.c_str());
    fs::async::Manager::instance()->mount(driver, from);
}

} // namespace

char const* TexturePackInfo::mountPacks() {
    Pack const* selected = nullptr;
    for (Pack const& pack : packs) {
        // Mounting comes first in the condition, so later packs are mounted even after one is
        // selected. With etc and rgba archives on a driver that has ETC1, both are mounted and etc
        // is selected.
        if (mountArchive(pack) && !selected && isSupported(pack.format)) {
            selected = &pack;
        }
    }
    if (!selected) {
        OVS_LOG_REPORT(logChannel) << "Texture pack is not selected, default reading from: " << looseFolder;
        // Only the lower-case path is redirected here, because "/Textures" is itself the target.
        redirect(selectedFolder, looseFolder);
        return nullptr;
    }
    OVS_LOG_REPORT(logChannel) << "Used texture pack: /textures => " << selected->mountPath().c_str();
    redirect(selectedFolder, selected->mountPath());
    // Mounts tell case apart, and texture paths are spelt both ways.
    redirect(looseFolder, selected->mountPath());
    return selected->name;
}

void TexturePackInfo::unmountPacks() {
    fs::async::Manager* const mounts = fs::async::Manager::instance();
    if (!mounts) {
        return;
    }
    // The redirections go before the packs they lead to. This list doesn't depend on what
    // `mountPacks` found, so it also names places where nothing may be mounted.
    mounts->unmount(selectedFolder);
    mounts->unmount(looseFolder);
    for (Pack const& pack : packs) {
        mounts->unmount(pack.mountPath().c_str());
    }
}

} // namespace gfx::tex::ext::android
