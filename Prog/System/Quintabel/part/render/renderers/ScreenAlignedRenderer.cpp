/*
 * Gathers a frame's quads in one array, then expands the ranges it is asked to draw and adds their
 * vertices to the current vertex buffer. `begin` resets the counters and moves on to the next
 * buffer. Each `draw` takes the space after the one before, and enters the fixed index pattern at
 * the matching quad. The GL buffers can be dropped and made again without touching the quads in
 * memory.
 */
#include "part/render/renderers/ScreenAlignedRenderer.h"

#include "cam/Camera.h"
#include "gfx/ShaderManager.h"
#include "gfx/geo/ios/VertexBufferObject.h"
#include "ovs/Log.h"

#include <algorithm>

namespace part::ios {
namespace {

namespace oes20 = gfx::ios::oes20;
using gfx::geo::Buffer;

constexpr char const* defaultShaderName = "ScreenAlignedParticle";
constexpr gfx::SamplerState particleSampler = 0x249201;
// Two triangles that share the diagonal between corners 0 and 2.
constexpr uint16_t cornersOfTriangles[] = {0, 1, 2, 2, 0, 3};
constexpr uint32_t indicesPerQuad = std::size(cornersOfTriangles);
constexpr size_t bytesPerQuad = ParticleVertex::perQuad * sizeof(ParticleVertex);

std::vector<uint16_t> makeIndices(uint32_t quadCount) {
    std::vector<uint16_t> indices;
    indices.reserve(quadCount * indicesPerQuad);
    for (uint32_t quad = 0; quad < quadCount; ++quad) {
        for (uint16_t const corner : cornersOfTriangles) {
            // Quad 1 gives 4, 5, 6, 6, 4, 7. At the largest capacity the last corner is 16383 * 4
            // + 3 = 65535, which still fits.
            indices.push_back(static_cast<uint16_t>(quad * ParticleVertex::perQuad + corner));
        }
    }
    return indices;
}

} // namespace

ScreenAlignedRenderer::ScreenAlignedRenderer(uint32_t capacity, gfx::Shader* shader)
    : _vertexBuffers{Buffer(Buffer::Vertices), Buffer(Buffer::Vertices), Buffer(Buffer::Vertices)},
      _records(mem::defaultPool(), std::min(capacity, largestCapacity), mem::uninitialised),
      _staging(mem::defaultPool(), _records.size() * ParticleVertex::perQuad, mem::uninitialised) {
    // The attributes follow the fields of `ParticleVertex`; the position takes in `depth` and
    // `spare`, so the texture coordinates start at byte 8.
    _vertexLayout.addAttribute(gfx::geo::Position, 0, gfx::geo::UShort4N);
    _vertexLayout.addAttribute(gfx::geo::Texcoord, 0, gfx::geo::UShort2N);
    _vertexLayout.addAttribute(gfx::geo::Color, 0, gfx::geo::UByte4N);
    _createMaterial(shader);
    gfx::ResourceUnloader::addResource(this);
    reload();
}

ScreenAlignedRenderer::~ScreenAlignedRenderer() {
    gfx::ResourceUnloader::removeResource(this);
}

void ScreenAlignedRenderer::begin() {
    bool const isFull = _count == _capacity();
    // A run of full frames is logged once, at its start.
    if (isFull && !_wasFull) {
        OVS_LOG_WARNING("ScreenAlignedRenderer")
            << "Particle buffer overflow occurred at previous frame, particle count = " << _count;
    }
    _wasFull = isFull;
    // A frame without quads uploaded nothing, so its buffer can serve again.
    if (_count != 0) {
        _current = (_current + 1) % vertexBufferCount;
    }
    _count = 0;
    _uploaded = 0;
}

std::span<ParticleQuad> ScreenAlignedRenderer::append(uint32_t count) {
    std::span<ParticleQuad> const room =
        _records.span().subspan(_count, std::min(count, _capacity() - _count));
    // The array starts uninitialised and these quads count at once, which is why the caller must
    // fill them all.
    _count += static_cast<uint32_t>(room.size());
    return room;
}

void ScreenAlignedRenderer::draw(uint32_t first, uint32_t count, cam::Camera const& camera) {
    // With 100 quads collected, a `first` of 90 and a `count` of 20 leave 10; a `first` past the
    // end leaves 0 instead of wrapping. The last limit matters when ranges are drawn repeatedly,
    // as each draw takes buffer space anew.
    count = std::min({count, _count - std::min(first, _count), _capacity() - _uploaded});
    Buffer& buffer = _vertexBuffers[_current];
    if (count == 0 || !_material || buffer.name() == 0) {
        return;
    }
    expandQuads(_records.span().subspan(first, count), camera.getProjection(), _staging.data());
    _stagedVertices = count * ParticleVertex::perQuad;
    buffer.update(_uploaded * bytesPerQuad, std::as_bytes(lastVertices()));

    if (_material->apply()) {
        _material->getShader()->setCamera(camera);
        _material->getShader()->setTransform(math::mIdentity, camera);
        gfx::geo::ios::VertexBufferObject const source(_vertexLayout, buffer.name(), _indexBuffer.name());
        oes20::setVertexObject(&source);
        oes20::drawIndexed(_uploaded * indicesPerQuad, count * indicesPerQuad);
    }
    // This advances even if the material could not be applied, because the vertices are already in
    // the buffer.
    _uploaded += count;
}

int ScreenAlignedRenderer::unload() {
    for (Buffer& buffer : _vertexBuffers) {
        buffer.release();
    }
    _indexBuffer.release();
    return 0;
}

int ScreenAlignedRenderer::reload() {
    // No copy of the indices is kept, so they are worked out again. The vertex buffers get only
    // their size; later draws fill them.
    std::vector<uint16_t> const indices = makeIndices(_capacity());
    _indexBuffer.createStatic(std::as_bytes(std::span(indices)));
    for (Buffer& buffer : _vertexBuffers) {
        buffer.createDynamic(_capacity() * bytesPerQuad);
    }
    return 0;
}

void ScreenAlignedRenderer::_createMaterial(gfx::Shader* shader) {
    _material = shader ? shader->createMaterial() : gfx::ShaderManager::createMaterial(defaultShaderName);
    if (!_material) {
        return;
    }
    // Until a system brings its texture the material has none, and samples white.
    if (_material->hasParameter(textureParameter)) {
        _material->setSamplerState(_material->getValidIndex(textureParameter), particleSampler);
    }
    gfx::RenderState& state = _material->renderState();
    state.cull = gfx::CullOff;
    // Quads are tested against the depth but don't write it, so they don't hide one another where
    // they overlap.
    state.depth = gfx::depthState(gfx::DepthTest::Less, false);
    state.blend = gfx::blendPremultiplied;
    state.alphaTest &= ~gfx::alphaTestEnableBit;
}

uint32_t ScreenAlignedRenderer::_capacity() const {
    // The staging array is the second to be allocated, so it is empty if either failed.
    return static_cast<uint32_t>(_staging.size() / ParticleVertex::perQuad);
}

} // namespace part::ios
