#pragma once

#include "game/avatar/FixedSizeImageProvider.h"

#include <functional>
#include <memory>

namespace gfx::tex {
class Texture;
}

namespace avatar {

/// A provider's picture, which goes back to it whatever becomes of the upload.
class FetchedPicture {
public:
    /// Takes as long as the provider does.
    FetchedPicture(std::shared_ptr<FixedSizeImageProvider> provider, char const* name);

    /// False when the provider had none.
    explicit operator bool() const { return _pixels != nullptr; }

    /// Once only, and on the main thread. `x` and `y` are the texel of its top left corner.
    void uploadTo(gfx::tex::Texture* texture, uint32_t x, uint32_t y);

    /// Has the main thread call `use` with the picture, unless the game ends first. What `use` refers to may
    /// be gone by then.
    void postToMainThread(std::function<void(FetchedPicture&)> use) &&;

private:
    struct Release {
        void operator()(gfx::Argb* pixels) const { provider->releaseImage(pixels); }

        std::shared_ptr<FixedSizeImageProvider> provider;
    };

    std::unique_ptr<gfx::Argb, Release> _pixels;
};

} // namespace avatar
