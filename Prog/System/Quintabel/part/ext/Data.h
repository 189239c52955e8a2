#pragma once

#include "part/ext/Atlas.h"
#include "part/ext/EmitterData.h"

#include <string_view>

namespace part::ext {

/// All that the emitter library knows: the root of the compiled file, or else built from the source files.
/// Either kind can load further emitters from source, into the library's pool. UI thread only.
struct Data {
    Data() : rootPath(nullptr), keepTimelineSplines(0) {}
    explicit Data(datacompile::Input& in);
    Data(Data const&) = delete;
    Data& operator=(Data const&) = delete;
    ~Data();

    /// Fills a new object with the atlas and the emitters that "<root>/emitters.info" lists. Whatever is
    /// missing or damaged is logged and left out; false when the list is there but can't be read.
    bool loadSource(char const* root, bool keepSplines, char const* atlasName, char const* atlasPath,
                    bool loadAtlasTexture);

    /// Loads an emitter from its folder and appends it. Null, with errors logged, when that fails.
    AnimDirectionalParams const* loadEmitter(char const* name);

    /// Those of the first emitter with this name, which is loaded now if there is none.
    AnimDirectionalParams const* getEmitterParams(char const* name);

    /// Both mind case, load nothing, and give null when no emitter is left.
    EmitterData const* findEmitter(std::string_view name) const;
    EmitterData const* findNextByPrefix(std::string_view prefix, EmitterData const* previous = nullptr) const;

    /// Destroys all but the first `count` emitters. The owner of a compiled object does this, with the number
    /// of those in the image, before it lets go of the file.
    void dropEmittersAfter(uint32_t count);

    /// Image hook.
    bool _Validator() const { return rootPath != nullptr; }

    /// The folder of the source files.
    char const* rootPath;
    /// Not 0 to keep the life curves of an emitter after they have been merged.
    uint32_t keepTimelineSplines;
    Atlas atlas;
    EmitterDataMap emitters;
};

IMAGE_LAYOUT(Data, 60, (rootPath, 0), (keepTimelineSplines, 4), (atlas, 8), (emitters, 48));

} // namespace part::ext
