#pragma once

#include "cstl/ImageArrayPooled.h"
#include "datamng/ExtPtr.h"
#include "part/AnimDirectionalParticleFrame.h"

#include <span>

namespace gfx::tex {
class Texture;
}

namespace part::ext {

/// The texture that the emitters share, and where each of its named pictures has its frames. An image type.
struct Atlas {
    struct TexInfo {
        TexInfo() : name(nullptr), frameCount(0), frames(nullptr) {}
        explicit TexInfo(datacompile::Input& in);

        /// Image hook.
        bool _Validator() const { return name != nullptr; }

        /// Both point into the atlas's arrays.
        char const* name;
        uint32_t frameCount;
        AnimDirectionalParticleFrame const* frames;
    };

    Atlas() = default;
    explicit Atlas(datacompile::Input& in);

    /// Takes the texture of this name, which without `loadTexture` is only referred to, and reads the
    /// description. A failure is logged and adds no pictures.
    bool init(char const* name, char const* descriptionPath, bool loadTexture);

    /// The frames of the first picture with this name, ignoring ASCII case; none when there is no such one.
    std::span<AnimDirectionalParticleFrame const> find(char const* name) const;

    datamng::ExtPtr<gfx::tex::Texture> texture;
    /// The terminated names, one after the other.
    cstl::ImageArrayPooled<char> names;
    cstl::ImageArrayPooled<AnimDirectionalParticleFrame> frames;
    cstl::ImageArrayPooled<TexInfo> texInfos;
};

IMAGE_LAYOUT(Atlas, 40, (texture, 0), (names, 4), (frames, 16), (texInfos, 28));
IMAGE_LAYOUT(Atlas::TexInfo, 12, (name, 0), (frameCount, 4), (frames, 8));

} // namespace part::ext
