#pragma once

#include "cstl/RefPtr.h"
#include "gfx/tex/ContentProvider.h"
#include "gfx/tex/Texture.h"

#include <string>

namespace gfx::tex {

/// An RGBA texture that the program makes itself. Its owner, `CommonTexture` or a render target, unloads and
/// reloads it; it has no GL texture before the first `reload`.
class RuntimeTexture final : public Texture {
public:
    /// Without a provider it is transparent black.
    RuntimeTexture(uint16_t width, uint16_t height, std::string name, cstl::RefPtr<ContentProvider> content);
    ~RuntimeTexture();

    int reload() override;

private:
    std::string _ownName;
    cstl::RefPtr<ContentProvider> _content;
};

} // namespace gfx::tex
