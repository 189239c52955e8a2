/*
 * Shows a picture inside a frame. `getSize` adds the margin to the picture, `draw` paints the
 * frame over the whole cell, and `_drawPicture` takes the margin off again and converts the rest
 * to fractions of the screen.
 */
#include "game/dmenu/GraphicalDebugMenuItem.h"

#include "gfx/Material.h"
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "gfx/rhw/RenderTarget.h"
#include "rend/FastHUDRenderer.h"

namespace dmenu {
namespace {

constexpr gfx::SamplerState pictureSampler = 0x129201;

} // namespace

math::Vector2 GraphicalDebugMenuItem::getSize(SizeMode mode) const {
    // Only the label's size leaves the picture out; the other two modes give the same result.
    if (mode == SizeMode::Text) {
        return TextDebugMenuItem::getSize(mode);
    }
    return {_picture.imageSize.x + margin.x, _picture.imageSize.y + margin.y};
}

void GraphicalDebugMenuItem::draw(math::Vector2 position) const {
    math::Vector2 const cell = getCellSize(SizeMode::Image);
    drawFrame(position, cell);
    // The frame has to lie under the picture, which another renderer draws.
    rend::FastHUDRenderer::instance()->flush();
    _drawPicture(position, cell);
    if (isFocused()) {
        TextDebugMenuItem::draw({position.x + cell.x, position.y});
    }
}

void GraphicalDebugMenuItem::_drawPicture(math::Vector2 position, math::Vector2 cell) const {
    gfx::PolyRenderer& renderer = *gfx::PolyRenderer::instance();
    gfx::Material& material = *renderer.getDefaultMaterial();
    material.setMatrices(material.getValidIndex("Transform"), &math::m44Identity, 1);
    int const texture = material.getValidIndex("polyTexture");
    // Without a render target the texture is set to null, not left as it was.
    material.setTexture(texture, _picture.renderTarget ? _picture.renderTarget->getTexture() : nullptr);
    material.setSamplerState(texture, pictureSampler);
    material.renderState().cull = gfx::CullOff;
    material.renderState().alphaTest = 0;

    math::Vector2 const screen = getScreenSize();
    // Half the margin stays free on each side. With a margin of 10, a picture 64 wide has a cell
    // of 74; at 100 on a screen 1000 wide it runs from 0.105 to 0.169. If the menu is thicker than
    // the item, the picture is stretched to fill the cell.
    float const left = (position.x + margin.x / 2) / screen.x;
    float const top = (position.y + margin.y / 2) / screen.y;
    float const right = (position.x + cell.x - margin.x / 2) / screen.x;
    float const bottom = (position.y + cell.y - margin.y / 2) / screen.y;
    renderer.drawScreenRect(&material, gfx::opaqueWhite, left, top, right, bottom, _picture.uvMin.x,
                            _picture.uvMin.y, _picture.uvMax.x, _picture.uvMax.y);
}

} // namespace dmenu
