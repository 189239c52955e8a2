/*
 * Turns triangles into pixel vertices that carry their own depth and colour transform, and stores
 * them in one batch. Both draw methods call `_beginCall` for the texture and the shared paint,
 * then `_append`, and at the end `_lastChunk` to record the tail of the call. `flush` reads the
 * viewport only when it draws, so that must still be the one the vertices were made for. A push or
 * pop affects later calls, not vertices already stored.
 */
#include "rend/FastHUDRenderer.h"

#include "gfx/ShaderManager.h"
#include "gfx/geo/ios/VertexBufferObject.h"
#include "gfx/rhw/Device.h"

#include <algorithm>

namespace rend {
namespace {

namespace oes20 = gfx::ios::oes20;
using Vertex = FastHUDRenderer::Vertex;

/// The parameters of both shaders.
constexpr int viewportSizeIndex = 0;
constexpr int textureIndex = 1;

/// A multiple of 255, so that a plain colour arrives exactly. It leaves room for factors up to 32. The vertex
/// shader has the same figure.
constexpr float fixedPointOne = 1020;

// Half a step is added with the value's own sign, so that negative values round like positive
// ones. A factor of 1 becomes 1020, and 32 becomes 32640, just under the limit of 32767.
std::array<int16_t, 4> toFixedPoint(math::Vector4 const& channels) {
    auto const convert = [](float value) {
        return cstl::saturate<int16_t>(value * fixedPointOne + std::copysign(0.5f, value));
    };
    return {convert(channels.x), convert(channels.y), convert(channels.z), convert(channels.w)};
}

// Points are row vectors here, so `m[6]` and `m[7]` hold the shift.
Vertex transformed(Vertex const& vertex, r2dMATRIX const& m) {
    return {vertex.x * m[0] + vertex.y * m[3] + m[6], vertex.x * m[1] + vertex.y * m[4] + m[7], vertex.u,
            vertex.v};
}

/// `transform`, followed by the step from fractions of the viewport to its pixels.
r2dMATRIX intoPixels(r2dMATRIX transform) {
    gfx::rhw::Viewport const& viewport = gfx::rhw::Device::instance()->getViewport();
    // The shift in the last row is scaled too: on a viewport 800 wide, 0.5 becomes 400.
    for (size_t row = 0; row < 3; ++row) {
        transform[3 * row] *= static_cast<float>(viewport.width);
        transform[3 * row + 1] *= static_cast<float>(viewport.height);
    }
    return transform;
}

} // namespace

FastHUDRenderer::FastHUDRenderer(crt::InitStatus& status)
    : _material(gfx::ShaderManager::createMaterial("FastHUDRenderer")),
      _mulOnlyMaterial(gfx::ShaderManager::createMaterial("FastHUDRendererMulOnly")) {
    // Success is reported only at the end, so a missing shader leaves the status as it came.
    if (!_material || !_mulOnlyMaterial) {
        return;
    }
    _material->renderState() = {.cull = gfx::CullOff, .depth = gfx::depthReadOnly, .blend = gfx::blendAlpha};
    _mulOnlyMaterial->renderState() = _material->renderState();

    // The depth comes first in a vertex's paint, and so completes its position.
    _layout.addAttribute(gfx::geo::Texcoord, 0, gfx::geo::Float2);
    _layout.addAttribute(gfx::geo::Position, 0, gfx::geo::Float3);
    _layout.addAttribute(gfx::geo::Texcoord, 1, gfx::geo::Short4);
    _layout.addAttribute(gfx::geo::Texcoord, 2, gfx::geo::Short4);
    status.setSucceeded();
}

void FastHUDRenderer::drawTriangles(Vertex const* vertices, uint32_t count, gfx::Argb color,
                                    gfx::tex::Texture* texture, float depth) {
    // This must precede the first `_append`, since it may flush what was stored under another
    // texture.
    Paint const paint = _beginCall(color, texture, depth);
    r2dMATRIX const matrix = intoPixels(_transforms.top().matrix);
    auto const place = [&matrix](Vertex const& vertex) { return transformed(vertex, matrix); };
    // Vertices beyond the last whole triangle aren't drawn: 7 give two triangles. Adding to `i`
    // instead of subtracting from `count` keeps small counts from wrapping.
    for (uint32_t i = 0; i + 2 < count; i += 3) {
        _append(place(vertices[i]), place(vertices[i + 1]), place(vertices[i + 2]), paint);
    }
    std::ranges::transform(_lastChunk(vertices, count), _lastVertices, place);
}

void FastHUDRenderer::drawScreenTriangles(Vertex const* vertices, uint32_t count, gfx::Argb color,
                                          gfx::tex::Texture* texture, float depth) {
    Paint const paint = _beginCall(color, texture, depth);
    // Five vertices give the triangles 0 1 2, 0 2 3 and 0 3 4; fewer than three give none.
    for (uint32_t i = 2; i < count; ++i) {
        _append(vertices[0], vertices[i - 1], vertices[i], paint);
    }
    std::ranges::copy(_lastChunk(vertices, count), _lastVertices);
}

void FastHUDRenderer::flush() {
    if (_count == 0) {
        return;
    }
    // From here on the other thread cannot destroy the texture.
    oes20::Lock const lock;
    gfx::rhw::Viewport const& viewport = gfx::rhw::Device::instance()->getViewport();
    float const size[] = {static_cast<float>(viewport.width), static_cast<float>(viewport.height)};
    // A single triangle with addends puts the whole batch through the fuller shader.
    gfx::Material& material = _hasAddends ? *_material : *_mulOnlyMaterial;
    material.setFloats(viewportSizeIndex, size, std::size(size));
    material.setTexture(textureIndex, _texture.get());
    if (material.apply()) {
        gfx::geo::ios::VertexBufferObject const source(_layout, _batch);
        oes20::setVertexObject(&source);
        oes20::drawVertices(oes20::Topology::Triangles, _count);
    }
    // The batch is dropped even if the material could not be applied; otherwise `_append` would
    // write past a full one.
    _count = 0;
    _hasAddends = false;
}

Vertex FastHUDRenderer::toScreen(Vertex const& vertex) const {
    return transformed(vertex, intoPixels(_transforms.top().matrix));
}

void FastHUDRenderer::pushColorTransform(float const multipliers[4], float const addends[4]) {
    auto const toVector = [](float const* c) { return math::Vector4(c[0], c[1], c[2], c[3]); };
    ColorTransform const& outer = _colorTransforms.top();
    _colorTransforms.push(
        {outer.multipliers * toVector(multipliers), outer.addends + outer.multipliers * toVector(addends)});
}

void FastHUDRenderer::pushTransform(r2dMATRIX const& transform) {
    Transform combined;
    r2dMMultiply(transform, _transforms.top().matrix, combined.matrix);
    _transforms.push(combined);
}

// The result is in fractions of the viewport, not in pixels as from `toScreen`, and a mirroring
// transform swaps the order of the corners.
FastHUDRenderer::Rect FastHUDRenderer::getTargetRect() const {
    Vertex const topLeft = transformed({0, 0, 0, 0}, _transforms.top().matrix);
    Vertex const bottomRight = transformed({1, 1, 0, 0}, _transforms.top().matrix);
    return {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

FastHUDRenderer::Paint FastHUDRenderer::_beginCall(gfx::Argb color, gfx::tex::Texture* texture, float depth) {
    if (texture != _texture.get()) {
        // The pending vertices need the old texture, so they are drawn before it is replaced.
        flush();
        _texture = texture;
    }
    gfx::Color const tint = gfx::Color::fromArgb(color);
    ColorTransform const& transform = _colorTransforms.top();
    // The comparison also turns a NaN depth into 0. The tint scales the multipliers alone, not the
    // addends.
    return {depth > 0 ? std::min(depth, 1.0f) : 0,
            toFixedPoint(math::Vector4(tint.r, tint.g, tint.b, tint.a) * transform.multipliers),
            toFixedPoint(transform.addends)};
}

inline void FastHUDRenderer::_append(Vertex const& a, Vertex const& b, Vertex const& c, Paint const& paint) {
    static_assert(batchVertices % 3 == 0);
    // The batch holds 2048 whole triangles, so the count meets this limit exactly.
    if (_count == batchVertices) {
        flush();
    }
    BatchVertex* const out = _batch + _count;
    out[0] = {a.u, a.v, a.x, a.y, paint};
    out[1] = {b.u, b.v, b.x, b.y, paint};
    out[2] = {c.u, c.v, c.x, c.y, paint};
    _count += 3;
    // This has to follow the flush, which clears the flag. The four addends are tested together as
    // one 64-bit word.
    _hasAddends |= std::bit_cast<uint64_t>(paint.addends) != 0;
}

std::span<Vertex const> FastHUDRenderer::_lastChunk(Vertex const* vertices, uint32_t count) {
    // A call of 300 vertices ends in a chunk of 44, one of 256 in a full 128. Zero is set apart
    // because `count - 1` would wrap.
    _lastCount = count == 0 ? 0 : (count - 1) % chunkVertices + 1;
    return {vertices + count - _lastCount, _lastCount};
}

} // namespace rend
