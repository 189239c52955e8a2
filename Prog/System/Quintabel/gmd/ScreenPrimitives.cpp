/*
 * Turns the parameters of the screen shapes into calls of the unit-coordinate helpers, or of the
 * HUD renderer for a textured rectangle. None of them uses the camera.
 */
#include "gmd/ScreenPrimitives.h"

#include "gmd/ScreenShapes.h"
#include "rend/FastHUDRenderer.h"

namespace gmd {

void LineUcs::draw(cam::Camera*) {
    drawUcsLine(_from, _to, _color);
}

void Circle::draw(cam::Camera*) {
    math::Vector2 const viewport = viewportSize();
    // Keeps the circle round: at 1600 by 900 a size of 0.1 gives radii of 0.05625 and 0.1, which
    // are both 90 pixels.
    float const heightOverWidth = viewport.x != 0 ? viewport.y / viewport.x : 1;
    drawUcsEllipse(_point, {_size * heightOverWidth, _size}, _color);
}

void CircleScreen::draw(cam::Camera*) {
    math::Vector2 const viewport = viewportSize();
    drawUcsEllipse({_point.x / viewport.x, _point.y / viewport.y}, {_size / viewport.x, _size / viewport.y},
                   _color);
}

void Rect::draw(cam::Camera*) {
    if (_isSolid) {
        fillUcsRectangle(_from, _to, _color);
    } else {
        drawUcsRectangle(_from, _to, _color);
    }
}

TexturedRect* TexturedRect::texture(gfx::tex::Texture* texture) {
    DrawLock const lock;
    _texture = texture;
    return this;
}

void TexturedRect::draw(cam::Camera*) {
    math::Vector2 const from = _from * viewportSize();
    math::Vector2 const to = _to * viewportSize();
    // The corners go round the rectangle in pixels, and texture coordinates from 0 to 1 stretch
    // the whole texture over it.
    rend::FastHUDRenderer::Vertex const fan[] = {
        {from.x, from.y, 0, 0}, {from.x, to.y, 0, 1}, {to.x, to.y, 1, 1}, {to.x, from.y, 1, 0}};
    rend::FastHUDRenderer::instance()->drawScreenTriangles(fan, std::size(fan), _color, _texture.get(), 0);
}

} // namespace gmd
