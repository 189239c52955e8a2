/*
 * Has the provider write the texels in memory, and passes them to the base class for upload
 * whenever `reload` finds no GL texture.
 */
#include "gfx/tex/RuntimeTexture.h"

#include <algorithm>
#include <vector>

namespace gfx::tex {

RuntimeTexture::RuntimeTexture(uint16_t width, uint16_t height, std::string name,
                               cstl::RefPtr<ContentProvider> content)
    : Texture(width, height), _ownName(std::move(name)), _content(std::move(content)) {
    // The base keeps only the pointer, so it must get the member's text; the parameter has been
    // moved from.
    _setName(_ownName.c_str());
}

RuntimeTexture::~RuntimeTexture() {
    // The base destructor is defaulted and frees nothing.
    _retire();
}

int RuntimeTexture::reload() {
    if (getGlName() != 0) {
        return 0;
    }
    std::vector<Argb> texels(size_t{getWidth()} * getHeight());
    if (_content) {
        _content->fill(texels);
        std::ranges::transform(texels, texels.begin(), swapRedAndBlue);
    }
    _upload(std::as_bytes(std::span(texels)));
    return 0;
}

} // namespace gfx::tex
