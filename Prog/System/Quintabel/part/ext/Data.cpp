/*
 * Keeps the emitters and loads from source those that are asked for but not known yet. loadSource
 * must set the root path and the atlas first, because loadEmitter uses both. New emitters go to
 * the end of the list, which lets dropEmittersAfter tell them from older ones by count alone.
 */
#include "part/ext/Data.h"

#include "datacompile/AutoRegister.h"
#include "fs/async/FileHandle.h"
#include "mem/Owned.h"
#include "part/ext/Config.h"
#include "part/ext/SourceFile.h"
#include "part/ext/SourceText.h"

DATACOMPILE_REGISTER(part::ext::Data);

namespace part::ext {

Data::Data(datacompile::Input& in) : atlas(in), emitters(in) {
    in.relocateString(rootPath);
    in.record(this);
}

// The members are destroyed after this body, so the emitters go while the atlas that their frames
// may point into still exists.
Data::~Data() {
    dropEmittersAfter(0);
    freeInPool(rootPath);
}

bool Data::loadSource(char const* root, bool keepSplines, char const* atlasName, char const* atlasPath,
                      bool loadAtlasTexture) {
    rootPath = copyToPool(root);
    keepTimelineSplines = keepSplines;
    // Without an atlas, each emitter loads a texture of its own.
    atlas.init(atlasName, atlasPath, loadAtlasTexture);

    std::string const listPath = std::string(root) + "/emitters.info";
    if (!fs::async::FileHandle(listPath.c_str())) {
        OVS_LOG_WARNING(logChannel) << "cannot find file: " << listPath
                                    << "; vfx will load emitter data on demand";
        return true;
    }
    std::optional<std::string> contents = readSourceFile(listPath);
    if (!contents) {
        return false;
    }
    SourceText const list(listPath, std::move(*contents));
    if (!list.reader()) {
        OVS_LOG_ERROR(logChannel) << "failed to create reader";
        return false;
    }
    while (list.reader()->ReadLine(true)) {
        // The result is ignored, so one bad emitter doesn't stop the rest. A name listed twice is
        // loaded twice, and lookups find the first.
        loadEmitter(list.reader()->GetLine());
    }
    return true;
}

AnimDirectionalParams const* Data::loadEmitter(char const* name) {
    OVS_LOG_REPORT(logChannel) << "loading emitter params: " << name;
    auto emitter = mem::makeOwned<EmitterData>(Config::getPool());
    if (!emitter || !rootPath) {
        OVS_LOG_ERROR(logChannel) << "not enough memory: loading emitter params: " << name;
        return nullptr;
    }
    if (!emitter->load(name, rootPath, atlas, keepTimelineSplines != 0)) {
        OVS_LOG_ERROR(logChannel) << "failed to load emitter params: " << name;
        return nullptr;
    }
    // The list links the object itself, so ownership passes to it here; on the earlier returns the
    // owner destroys the half-loaded emitter.
    emitters.push_back(*emitter.release());
    return &emitters.last()->params;
}

AnimDirectionalParams const* Data::getEmitterParams(char const* name) {
    EmitterData const* const known = findEmitter(name);
    return known ? &known->params : loadEmitter(name);
}

EmitterData const* Data::findEmitter(std::string_view name) const {
    auto const found = std::ranges::find(emitters, name, &EmitterData::name);
    return found != emitters.end() ? &*found : nullptr;
}

EmitterData const* Data::findNextByPrefix(std::string_view prefix, EmitterData const* previous) const {
    // With "fire_a", "smoke" and "fire_b", the prefix "fire" gives "fire_a", then "fire_b" when
    // "fire_a" is passed as previous, then null.
    EmitterData const* emitter = previous ? emitters.next(*previous) : emitters.first();
    while (emitter && !std::string_view(emitter->name).starts_with(prefix)) {
        emitter = emitters.next(*emitter);
    }
    return emitter;
}

void Data::dropEmittersAfter(uint32_t count) {
    while (emitters.size() > count) {
        EmitterData* const emitter = emitters.last();
        // Unlinked before it is destroyed, because the links are part of the emitter.
        emitters.erase(*emitter);
        mem::destroy(Config::getPool(), emitter);
    }
}

} // namespace part::ext
