#pragma once

#include "game/avatar/FixedSizeImageProvider.h"

namespace avatar {

/// The social network's profile pictures. This platform can't fetch them, so every name gets a placeholder:
/// red grows to the right, and green downwards.
class FacebookAvatarProvider final : public FixedSizeImageProvider {
public:
    static constexpr uint32_t side = 50;

    FacebookAvatarProvider() : FixedSizeImageProvider(side, side) {}

    gfx::Argb* getImage(char const* name) override;
    void releaseImage(gfx::Argb* pixels) override { delete[] pixels; }
};

} // namespace avatar
