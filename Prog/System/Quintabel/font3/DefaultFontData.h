#pragma once

#include "font3/RuntimeFontData.h"
#include "gfx/Color.h"

#include <vector>

namespace font3 {

/// The built-in font, which needs no file: the printable ASCII characters, white, on a texture of their own.
class DefaultFontData final : public RuntimeFontData {
public:
    /// Needs `gfx::tex::CommonTexture` for as long as it lives.
    explicit DefaultFontData(NativeResolution const& resolution);
    ~DefaultFontData() override;

    bool isUsable() const { return _isUsable; }

private:
    /// The texture is rebuilt from these after the background.
    std::vector<gfx::Argb> _texels;
    gfx::tex::Texture* _texture = nullptr;
    bool _isUsable = false;
};

} // namespace font3
