#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "part/AnimDirectionalParams.h"

namespace part::ext {

struct Atlas;

/// A named emitter. It lies in an image, or else is loaded from its source folder and then owns its name and
/// what its parameters hold.
struct EmitterData : cstl::ExclusiveBidirectionalList<EmitterData>::Item {
    /// The samples that are taken of each spline file.
    static constexpr uint32_t curveSamples = 32;

    EmitterData() : name(nullptr), framesFromAtlas(0) {}
    explicit EmitterData(datacompile::Input& in);
    EmitterData(EmitterData const&) = delete;
    EmitterData& operator=(EmitterData const&) = delete;
    ~EmitterData();

    /// Fills a new emitter from the folder "<root>/<emitterName>". A failure is logged. The atlas must
    /// outlive the emitter.
    bool load(char const* emitterName, char const* root, Atlas const& atlas, bool keepTimelineSplines);

    /// The `SplineLoader` for source folders: the variable names a spline file in the item's folder.
    static math::spline::UniformSpline* loadSpline(gsf2::EXPORTER_ITEM const& item, char const* variableName);

    /// Image hook.
    bool _Validator() const { return name != nullptr; }

    AnimDirectionalParams params;
    char const* name;
    /// Not 0 when the frames of `params` belong to the atlas.
    uint32_t framesFromAtlas;

private:
    bool _takeTexture(char const* textureName, Atlas const& atlas);
};

IMAGE_LAYOUT(EmitterData, 204, (params, 8), (name, 196), (framesFromAtlas, 200));

/// The emitters, in the order in which they were loaded.
struct EmitterDataMap : cstl::ExclusiveBidirectionalList<EmitterData> {
    EmitterDataMap() = default;
    explicit EmitterDataMap(datacompile::Input& in);
};

IMAGE_LAYOUT(EmitterDataMap, 12);

} // namespace part::ext
