#pragma once

#include "crt/Component.h"
#include "gfx/tex/RuntimeTexture.h"
#include "thread/CriticalSection.h"

#include <memory>
#include <vector>

namespace gfx::tex {

/// Makes and owns the run-time textures, and rebuilds them after the background. For either thread that has a
/// GL context.
class CommonTexture final : public crt::Component<CommonTexture>, private IUnloadableResource {
public:
    static constexpr char const* componentName = "CommonTexture";

    /// One texel each.
    Texture* getWhiteTexture() const { return _white; }
    Texture* getBlackTexture() const { return _black; }

    /// All three give null, with an error logged, for a size that GL doesn't take.
    Texture* createTexture(uint32_t width, uint32_t height, cstl::RefPtr<ContentProvider> content,
                           char const* name);
    Texture* createFilledTexture(uint32_t width, uint32_t height, Argb color, char const* name);
    /// The texels are read now and at every rebuild, so they must outlive the texture.
    Texture* createTextureFromData(uint32_t width, uint32_t height, Argb const* texels, char const* name);

    /// Ignores null, the white and the black texture, and whatever was not made here.
    void destroyTexture(Texture* texture);

private:
    friend Component;

    CommonTexture();
    ~CommonTexture();

    int unload() override;
    int reload() override;

    thread::CriticalSection _lock;
    std::vector<std::unique_ptr<RuntimeTexture>> _textures;
    Texture* _white;
    Texture* _black;
};

} // namespace gfx::tex
