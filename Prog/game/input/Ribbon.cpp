/*
 * Turns a path into a triangle strip, with two vertices for each place on it, one offset to either
 * side. A strip locks the vertex buffer when it is made, writes the pairs straight into it, and
 * unlocks it with the final count when it goes, so drawing has to wait until then. Each pair
 * leaves its position and offset behind for the next one, which is why the head must come first
 * and the tail last.
 */
#include "game/input/Ribbon.h"

#include "game/ap/screen/ScreenCoordinates.h"
#include "gfx/Material.h"
#include "gfx/ShaderManager.h"

namespace input {
namespace {

/// From this cosine between its two legs on, the path counts as doubling back at a joint.
constexpr float sharpTurnCosine = 0.0001f;

float cross(math::Vector2 const& a, math::Vector2 const& b) {
    return a.x * b.y - a.y * b.x;
}

/// The unit normal that points up the screen.
math::Vector2 perpendicular(math::Vector2 const& direction) {
    // A path to the right, (1, 0), gives (0, -1), and so does one to the left, by the negation. A
    // vertical path has no upward normal and gets a sideways one.
    math::Vector2 const normal(direction.y, -direction.x);
    return math::normalized(direction.x > 0 ? normal : -normal);
}

} // namespace

Ribbon::Strip::Strip(Ribbon& ribbon)
    : _geometry(ribbon._geometry), _vertices(static_cast<Vertex*>(_geometry.lockVertices())) {}

Ribbon::Strip::~Strip() {
    if (_vertices) {
        _geometry.unlockVertices(2 * _pairCount);
    }
}

void Ribbon::Strip::addHead(Joint const& head, math::Vector2 const& next) {
    _addPair(head, perpendicular(head.position - next));
}

void Ribbon::Strip::addJoint(Joint const& joint, math::Vector2 const& next) {
    // Keeps the last pair free, so that a long path still gets its tail.
    if (!hasRoomForJoint()) {
        return;
    }
    math::Vector2 const back = math::normalized(_previous - joint.position);
    math::Vector2 const ahead = math::normalized(next - joint.position);
    // Both legs are unit vectors, so their dot product is the cosine. Legs of (1, 0) and (0.6,
    // 0.8) give 0.6, and the offset runs along their bisector. On a nearly straight path the legs
    // cancel out and their sum has no usable direction, so the normal of the leg behind is taken.
    math::Vector2 const offset = math::dot(back, ahead) >= sharpTurnCosine
                                     ? math::normalized((back + ahead) * 0.5f)
                                     : perpendicular(_previous - joint.position);
    _addPair(joint, _orient(offset, back));
}

void Ribbon::Strip::addTail(Joint const& tail) {
    math::Vector2 const direction = tail.position - _previous;
    _addPair(tail, _orient(perpendicular(direction), direction));
}

math::Vector2 Ribbon::Strip::_orient(math::Vector2 const& offset, math::Vector2 const& direction) const {
    // The signs differ when the two offsets lie on opposite sides of the path. For direction (1,
    // 0), offset (0, -1) and previous offset (0, 1) they are -1 and 1, so the offset is flipped.
    return cross(direction, offset) * cross(direction, _previousOffset) < 0 ? -offset : offset;
}

void Ribbon::Strip::_addPair(Joint const& joint, math::Vector2 const& offset) {
    if (!_vertices || _pairCount == maxPairs) {
        return;
    }
    math::Vector2 const first = joint.position + offset * joint.halfWidth;
    math::Vector2 const second = joint.position - offset * joint.halfWidth;
    _vertices[2 * _pairCount] = {first.x, first.y, joint.z, joint.u, 0, joint.color};
    _vertices[2 * _pairCount + 1] = {second.x, second.y, joint.z, joint.u, 1, joint.color};
    ++_pairCount;
    _previous = joint.position;
    _previousOffset = offset;
}

Ribbon::Ribbon(datamng::ExtPointerData const& texture)
    : _material(gfx::ShaderManager::createMaterial("DynObjTexColor")) {
    // The default view looks along +Z and so mirrors x, which the first row undoes.
    math::Vector2 const size = ap::viewportSize();
    _camera.setCustomProjection(
        math::Matrix44{{{-2 / size.x, 0, 0, 0}, {0, -2 / size.y, 0, 0}, {0, 0, -1, 0}, {-1, 1, 0, 1}}});

    gfx::geo::VertexLayout layout;
    // The order and formats must match the fields of Vertex, which are written to the buffer as
    // they are.
    layout.addAttribute(gfx::geo::Position, 0, gfx::geo::Float3);
    layout.addAttribute(gfx::geo::Texcoord, 0, gfx::geo::Float2);
    layout.addAttribute(gfx::geo::Color, 0, gfx::geo::PackedColor);
    _geometry.setVertexLayout(layout);

    if (_material) {
        // Culling is off because the winding of the strip depends on which way the path runs.
        _material->renderState() = {
            .cull = gfx::CullOff, .depth = gfx::depthReadOnly, .blend = gfx::blendAdditive};
    }
    setTexture(texture);
}

Ribbon::~Ribbon() = default;

void Ribbon::setTexture(datamng::ExtPointerData const& texture) {
    if (_material) {
        _material->setTextureRef(0, texture);
    }
}

void Ribbon::draw() const {
    if (_material && _material->apply()) {
        _material->getShader()->setTransform(math::mIdentity, _camera);
        _geometry.draw();
    }
}

} // namespace input
