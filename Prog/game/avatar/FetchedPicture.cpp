/*
 * Fetches a picture in the constructor, and can carry it to the main thread inside a callback. The
 * deleter shares ownership of the provider, which therefore lives long enough to take the pixels
 * back.
 */
#include "game/avatar/FetchedPicture.h"

#include "gfx/tex/ios/Texture.h"
#include "threadutil/CallbackExecutor.h"

namespace avatar {
namespace {

class Delivery final : public threadutil::Callback {
public:
    Delivery(FetchedPicture picture, std::function<void(FetchedPicture&)> use)
        : _picture(std::move(picture)), _use(std::move(use)) {}

    void execute() override {
        _use(_picture);
        discard();
    }

private:
    FetchedPicture _picture;
    std::function<void(FetchedPicture&)> _use;
};

} // namespace

FetchedPicture::FetchedPicture(std::shared_ptr<FixedSizeImageProvider> provider, char const* name)
    : _pixels(provider->getImage(name), Release{provider}) {}

void FetchedPicture::uploadTo(gfx::tex::Texture* texture, uint32_t x, uint32_t y) {
    // The pixels don't carry their size, so it comes from the provider in the deleter.
    FixedSizeImageProvider const& provider = *_pixels.get_deleter().provider;
    gfx::tex::ios::Texture::updateRegion(texture, x, y, provider.width, provider.height, _pixels.get());
}

void FetchedPicture::postToMainThread(std::function<void(FetchedPicture&)> use) && {
    // The picture moves into the callback, which leaves this object empty.
    threadutil::CallbackExecutor::instance()->executeCallback(new Delivery(std::move(*this), std::move(use)));
}

} // namespace avatar
