/*
 * Keeps loaded faces by name and makes the fonts that texts use from them. Loading asks the
 * manager for a `Font`, wraps it in data and enters that in the map; `createFont` only looks the
 * name up, so loading has to come first. The map and each font hold their own references, so
 * unloading removes the name at once but frees the data only when the last font lets go.
 */
#include "vectorfont/VectorFontProvider.h"

#include "font3/LogChannel.h"
#include "ovs/Log.h"
#include "vectorfont/Font3Font.h"

namespace vectorfont {
namespace {

using font3::logChannel;

void reportUsersOf(VectorFontData const& data) {
    font3::FontLock const lock;
    for (font3::BaseFont const& font : font3::FontLibrary::instance()->fonts()) {
        // The type is compared first, because the cast is valid only for a `Font3Font`. Each font
        // that uses the data gets its own log line.
        if (font.getTypeId() == rtti::typeId<Font3Font> &&
            &static_cast<Font3Font const&>(font).getData() == &data) {
            OVS_LOG_ERROR(logChannel)
                << "VectorFontProvider: trying to unload data, while font instances exists: " << data.name();
        }
    }
}

} // namespace

VectorFontProvider::~VectorFontProvider() {
    OVS_LOG_REPORT(logChannel) << "VectorFontProvider: destruction: cleanup data count: " << _data.size();
    // Each pass erases the entry it names, which ends the loop. Going through `unloadFontData`
    // also reports remaining fonts and sends the notification, which clearing the map would not
    // do.
    while (!_data.empty()) {
        unloadFontData(_data.begin()->second->name().c_str());
    }
}

VectorFontData* VectorFontProvider::_find(char const* name) const {
    // A null name must not reach the map, whose key is a string view and cannot be built from
    // null.
    auto const entry = name ? _data.find(name) : _data.end();
    return entry != _data.end() ? entry->second.get() : nullptr;
}

VectorFontData* VectorFontProvider::loadFontData(char const* name, char const* path, float size,
                                                 uint32_t hres, uint32_t vres) {
    if (!name) {
        return nullptr;
    }
    if (VectorFontData* const known = _find(name)) {
        OVS_LOG_WARNING(logChannel) << "VectorFontProvider: loadFontData(): data is already loaded: " << name;
        return known;
    }
    cstl::RefPtr<VectorFontData> const data = _load(name, path, size, hres, vres);
    if (!data) {
        OVS_LOG_ERROR(logChannel) << "VectorFontProvider: loadFontData(): failed to load: " << name
                                  << "; path: " << path;
        return nullptr;
    }
    // The key views the data's own string, since the caller's `name` may be gone after the call.
    // The string is constant and lives as long as the entry's value.
    _data.emplace(data->name(), data);
    return data.get();
}

cstl::RefPtr<VectorFontData> VectorFontProvider::_load(char const* name, char const* path, float size,
                                                       uint32_t hres, uint32_t vres) {
    // A null path, an absent manager and a failed load all end as a null font.
    cstl::RefPtr<Font> font = path && _manager ? _manager->createFont(path, size, hres, vres) : nullptr;
    if (!font) {
        return nullptr;
    }
    mem::PoolPtr const& pool = font3::FontLibrary::configuration().pool;
    // The pool is passed twice: to allocate the object, and for the object to keep, as `destroy`
    // returns the memory there.
    VectorFontData* const data = mem::create<VectorFontData>(pool, name, std::move(font), pool);
    if (!data) {
        OVS_LOG_ERROR(logChannel) << "VectorFontProvider: loadFontData(): not enough memory: " << name;
    }
    return data;
}

void VectorFontProvider::unloadFontData(char const* name) {
    // This reference keeps the data alive past the erase. The map's key, and `name` itself when
    // the destructor calls, point into that data.
    cstl::RefPtr<VectorFontData> const data = _find(name);
    if (!data) {
        OVS_LOG_ERROR(logChannel) << "VectorFontProvider: unloadFontData(): data is not found: " << name;
        return;
    }
    _data.erase(data->name());
    reportUsersOf(*data);
    // For scripts it is gone, even while a font keeps it.
    cstl::notifyDestroyed(data.get());
}

font3::BaseFont* VectorFontProvider::createFont(char const* name,
                                                font3::FontLibrary::Configuration const& library) {
    VectorFontData* const data = _find(name);
    if (!data) {
        OVS_LOG_ERROR(logChannel) << "VectorFontProvider: createFont(): failed to find: " << name;
        return nullptr;
    }
    Font3Font* const font = mem::create<Font3Font>(library.pool, *data);
    if (!font) {
        OVS_LOG_ERROR(logChannel) << "VectorFontProvider: createFont(): not enough memory: " << name;
    }
    return font;
}

} // namespace vectorfont
